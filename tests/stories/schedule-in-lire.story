# The bounds of what is overdue are typed in lire, and no other window notices
today 31/03/2026
begin in booked
choose Contabilità > Scadenzari e partite
pick Prospetto: Scadenzario fornitori
pick Dettaglio: Solo i totali
fill Scaduto da: 100
keys Ctrl+L
field Scaduto da: 193.627
picture schedules-in-lire
choose Contabilità > Partite
see 381,13
close
field Scaduto da: 193.627
keys Ctrl+L
field Scaduto da: 100,00
keys Ctrl+L
close
choose Contabilità > Partite
see 381,13
