# An archive is taken apart into its files and put together again: work goes on in a new one, with all that was there.
today 31/03/2026
seed counter
second company in COUNTER: Bianchi Impianti
second warehouse in COUNTER: Deposito
start again COUNTER
choose Archivi > Clienti e fornitori
press Nuovo
fill Ragione sociale: Di passaggio
press Salva
press Annulla
open Di passaggio
press Chiudi
press Elimina
press Elimina
not see Di passaggio
close
choose Vendite > Documenti di vendita
keys Ctrl+N
type C00002
keys Return
type MAC
keys Return
type 4
keys Return
type TAZ
keys Return
type 12
keys Return F9 Return Return Escape
see Confermato
choose Archivi > Chiudi tutte le finestre
choose Manutenzione > Attiva parole chiave
press OK
fill Nuova parola chiave: mela42
fill Ripeti: mela42
press OK
press OK
# the open archive too, of which a copy is taken
file ~/.local/share/norvo/COUNTER/COUNTER.SOLV | ~/.local/share/norvo/COUNTER/COUNTER_exp
choose Manutenzione > Esplodi e implodi un archivio…
see L'archivio imploso
see COUNTER-ripreso
picture imploded
keys Return
fill Parola chiave: mela42
press OK
press Apri sempre questa
choose Contabilità > Bilancio di verifica
press Stampa
press Avvia
printed Clienti | 1.256,60
printed Totale generale
not printed Sbilancio
close
close
choose Archivi > Clienti e fornitori
open Hotel Gabbiano
press Scadenzario
printed Totale generale | 1.256,60
close
close
choose Magazzino > Stampe > Giacenze e valorizzazione
pick Stampa: Giacenze valorizzate
press Stampa
press Avvia
printed MAC | 2,00
printed TAZ | 58,00
close
close
# the invoice leads to its goods, and these to it
choose Vendite > Documenti di vendita
open Hotel Gabbiano
keys Ctrl+Up
see Scarico
cell 1 Quantità: 4
close
close
choose Magazzino > Magazzini
see Deposito
close
choose Archivi > Azienda e magazzino…
fill Azienda: Bianchi Impianti
press OK
choose Magazzino > Magazzini
see Magazzino di Bianchi Impianti
quit
