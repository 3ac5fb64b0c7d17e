# The log of internal errors: empty at first, then printed and cleared. What a colleague meets meanwhile stays in it.
begin in emilia
choose Manutenzione > Stampe > Errori interni
press OK
see Il registro degli errori interni è vuoto
press OK
quit

damage in EMILIA: TBAI 22
damage in EMILIA: DBCF C00002
start again EMILIA
open the network
choose Contabilità > Aliquote IVA
see danneggiato in questo punto
press OK
choose Manutenzione > Stampe > Errori interni
press OK
press Avvia
see Vuoi cancellare gli errori stampati
picture error-log

at anna
start --client
press È la stessa
see errori interni di questo archivio: 1
press OK
choose Archivi > Clienti e fornitori
see danneggiato in questo punto
press OK

kill

at server
press Cancella
printed Archivio EMILIA
quit
start again EMILIA
see errori interni di questo archivio: 1
press OK
choose Manutenzione > Stampe > Errori interni
press OK
press Avvia
see Vuoi cancellare gli errori stampati
press Cancella
close
choose Manutenzione > Stampe > Errori interni
press OK
see Il registro degli errori interni è vuoto
press OK
quit
