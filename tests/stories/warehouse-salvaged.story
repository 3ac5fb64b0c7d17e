# Two companies' cards of their warehouses can't be read any more: the new ones have the codes below which the goods lie.
today 12/03/2026
seed counter
second company in COUNTER: Bianchi Impianti
start again COUNTER
choose Archivi > Azienda e magazzino…
fill Azienda: Bianchi Impianti
press OK
choose Magazzino > Movimenti di magazzino
press Nuovo
fill Causale: ACQ
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 7
press Salva
see Salvato
quit
damage in COUNTER: TBMA 1
start again COUNTER
choose Archivi > Chiudi archivio
file ~/.local/share/norvo/COUNTER/COUNTER.SOLV | ~/.local/share/norvo/COUNTER/COUNTER_exp
choose Manutenzione > Esplodi e implodi un archivio…
see Magazzini (azienda 2) B1
press OK
press Crea e apri
see ora come in un'azienda nuova
press OK
press Lascia com'è
choose Archivi > Azienda e magazzino…
fill Azienda: Bianchi Impianti
press OK
choose Magazzino > Magazzini
row 1: B1
close
choose Magazzino > Articoli
open MAC
field Giacenza: 7
quit
