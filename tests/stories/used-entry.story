# An entry that a customer uses can't just go: it stays, grey, for as long as he needs it.
today 12/03/2026
start
press Avanti
fill Ragione sociale: Emilia Forniture
press Avanti
press Avanti
press Avanti
fill Nome dell'archivio: ZONE
press Avanti
press Avanti
press Avanti
press Conferma
choose Archivi > Clienti e fornitori
press Nuovo
fill Ragione sociale: Zanetti Edilizia
fill Zona: CE
press Salva
press Annulla
close

choose Vendite > Zone
press Elimina
see è usata altrove
press Segna
row 1: CE Centro
rows 6
close

choose Archivi > Clienti e fornitori
open Zanetti
press Modifica
fill Zona:
press Salva
press Chiudi
close
choose Vendite > Zone
row 1: ES Estero
rows 5
quit
