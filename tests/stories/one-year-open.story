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
