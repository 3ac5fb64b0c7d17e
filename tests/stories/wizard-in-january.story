# In January a firm types last year's books first, and its VAT number as letters have it; the next firm has its
# own year, VAT number, and name for the archive.
today 12/01/2027
start
press Avanti
fill Ragione sociale: Emilia Forniture
fill Partita IVA: IT01462790351
field Partita IVA: 01462790351
press Avanti
press Avanti
press Avanti
press Avanti
fill Inizio esercizio: 01/01/2026
field Fine esercizio: 31/12/2026
press Avanti
field Anno IVA: 2026
press Avanti
press Conferma
choose Manutenzione > Configurazione guidata…
press Avanti
field Partita IVA:
fill Ragione sociale: Bianchi Impianti
press Avanti
press Avanti
press Avanti
field Nome dell'archivio: Bianchi Impianti
press Avanti
field Inizio esercizio: 01/01/2027
press Avanti
field Anno IVA: 2027
press Annulla
quit
# a wizard that was put off in December proposes by the year that is typed, too
today 30/12/2026
start
press Avanti
fill Ragione sociale: Emilia Forniture
leave
press Mostrala ancora
ended 0
today 12/01/2027
start again
press Avanti
press Avanti
press Avanti
press Avanti
press Avanti
fill Inizio esercizio: 01/01/2027
field Fine esercizio: 31/12/2027
press Avanti
field Anno IVA: 2027
