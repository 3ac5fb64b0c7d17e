# Who says which years are open has no card of another one left on the desk; what can't be undone is asked twice.
today 12/03/2026
seed booked
previous year open in BOOKED
start again BOOKED
press Esercizio precedente
choose Contabilità > Prima nota
keys Ctrl+N
choose Manutenzione > Segna un solo esercizio aperto
not see Prima nota
grey Contabilità > Prima nota
press Segna
see L'archivio segna che l'esercizio precedente è chiuso.
press OK
picture one-year-open
choose Manutenzione > Togli le commesse dai centri di costo
press Togli
see non si può riprendere
press Annulla
press Togli
press Togli
see Schede corrette
press OK
quit

# A colleague who still works in the old year would go on in one that is marked as closed
previous year open in BOOKED
start again BOOKED
press Esercizio corrente
open the network
choose Manutenzione > Segna un solo esercizio aperto
at anna
start --client
press È la stessa
press Esercizio precedente
at server
press Segna
see richiede che nessun altro sia collegato
press OK
keys Escape
choose Manutenzione > Segna un solo esercizio aperto
see richiede che nessun altro sia collegato
press OK
at anna
quit
at server
choose Manutenzione > Segna un solo esercizio aperto
press Segna
see L'archivio segna che l'esercizio precedente è chiuso.
