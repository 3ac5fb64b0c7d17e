# An archive of an earlier version is brought up to date as it opens; who says no stays outside.
today 12/03/2026
seed earlier
start again EARLIER
see I dati di questo archivio vanno aggiornati (x.7.1). Procedere ora?
picture upgrade-question
press Aggiorna
see (x.7.4)
press Aggiorna
see (x.7.7)
press Non ora
see (x.7.8)
press Aggiorna
see (x.7.9)
press Aggiorna
see l'archivio resta chiuso
press OK
grey Archivi > Clienti e fornitori
quit
start again EARLIER
see (x.7.7)
press Aggiorna
choose Archivi > Clienti e fornitori
open Forno Neri
field Privato: Sì
field Nazione: Germania
press Condizioni
field Consegna: 02
keys Escape
close
choose Manutenzione > Destinazioni dei movimenti senza scheda
picture repair-panel
press Correggi
see Schede corrette: 0.
press OK
choose Manutenzione > Ricostruzione degli indici
picture index-rebuild
pick Clienti e fornitori: Sì
press Ricostruisci
see Gli indici sono stati rifatti.
press OK
choose Manutenzione > Ricalcolo dell'euro
picture euro-recalculation
pick Clienti e fornitori: Sì
press Ricalcola
see Gli importi in euro di questi archivi saranno sostituiti
press Ricalcola
see Gli importi in euro sono stati ricalcolati dalle lire.
press OK
choose Manutenzione > Righe senza centro di costo
press Avvia
printed Nessun movimento Centro di costo mancante - tutto OK
picture of page missing-centres
close
quit
