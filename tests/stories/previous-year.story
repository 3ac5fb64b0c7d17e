# While the year before is open too, one chooses where to work: at the opening, and later from the menu.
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
quit
previous year open in PROVA
start again PROVA
see In quale vuoi lavorare?
press Esercizio precedente
choose Archivi > Azienda e magazzino…
field Esercizio: Precedente
field Dal: 01/01/2025
press Annulla
choose Archivi > Clienti e fornitori
press Nuovo
fill Ragione sociale: Zanetti Edilizia
# an unsaved card keeps its year
choose Archivi > Cambia esercizio
press Torna alla scheda
press Salva
press Annulla
choose Archivi > Cambia esercizio
choose Archivi > Azienda e magazzino…
field Esercizio: Corrente
field Dal: 01/01/2026
press Annulla
quit
