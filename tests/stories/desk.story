# Windows open where they were left, and the desk tells on which company and warehouse one works.
today 12/03/2026
start
press Avanti
fill Ragione sociale: Emilia Forniture
press Avanti
press Avanti
press Avanti
fill Nome dell'archivio: PROVA
press Avanti
press Avanti
press Avanti
press Conferma
choose Archivi > Azienda e magazzino…
field Azienda: Emilia Forniture
field Esercizio: Corrente
field Dal: 01/01/2026
press OK
choose Archivi > Clienti e fornitori
quit
start again PROVA
choose Archivi > Clienti e fornitori
# five are those of the fixed codes
rows 5
quit

# a second warehouse is chosen there
second warehouse in PROVA: Deposito di Modena
start again PROVA
choose Archivi > Azienda e magazzino…
field Magazzino: 01 Magazzino principale
fill Magazzino: 02
press OK
choose Archivi > Azienda e magazzino…
field Magazzino: 02 Deposito di Modena
press Annulla
quit
