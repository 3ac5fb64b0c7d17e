# The journal's list, its rows in a file, and a customer's ledger card
today 31/03/2026
begin in booked
choose Contabilità > Elenco di prima nota
fill Causale: ^^^^^^
press Stampa
press Avvia
see CorvastaFlatFile.txt
keys Return
written lines CorvastaFlatFile.txt: 24
printed Totale | 9.068,05 | 9.068,05
close
keys Ctrl+*
see solo le speciali
close

choose Contabilità > Verifica delle partite
press Verifica
press Avvia
printed Nessuna anomalia: ogni registrazione ha le sue partite.
close
close

choose Archivi > Clienti e fornitori
open Ingrosso Padano
press Partitario
printed Totale F00004 | 1.000,00 | 2.491,20 | -1.491,20
close
close
close

# From a movement to the entry that made it
choose Contabilità > Partite
open 214
keys Ctrl+Down
field Causale: PAG
