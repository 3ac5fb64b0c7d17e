# An archive is taken apart into its files and put together again: work goes on in a new one, with all that was there.
today 31/03/2026
seed booked
second company in BOOKED: Bianchi Impianti
second warehouse in BOOKED: Deposito
start again BOOKED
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
choose Manutenzione > Attiva parole chiave
press OK
fill Nuova parola chiave: mela42
fill Ripeti: mela42
press OK
press OK
# the open archive too, of which a copy is taken
file ~/.local/share/norvo/BOOKED/BOOKED.SOLV | ~/.local/share/norvo/BOOKED/BOOKED_exp
choose Manutenzione > Esplodi e implodi un archivio…
see L'archivio imploso è nel file
see BOOKED-ripreso
picture imploded
keys Return
fill Parola chiave: mela42
press OK
choose Contabilità > Bilancio di verifica
press Stampa
press Avvia
printed Clienti | 2.341,54
printed Totale generale | 5.703,66 | 5.703,66
not printed Sbilancio
close
close
choose Archivi > Clienti e fornitori
open Bar Aurora
press Scadenzario
printed Totale generale | 1.969,73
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
