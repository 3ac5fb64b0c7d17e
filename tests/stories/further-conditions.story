# A find by conditions on any fields.
today 12/03/2026
start
press Avanti
fill Nome dell'archivio: PROVA
press Avanti
press Avanti
press Avanti
fill Ragione sociale: Emilia Forniture
press Avanti
press Avanti
press Avanti
press Conferma
choose Archivi > Clienti e fornitori
press Nuovo
fill Ragione sociale: Ferramenta Bianchi
fill Località: Parma
press Salva
fill Ragione sociale: Bar Aurora
fill Località: Camogli
press Salva
fill Ragione sociale: Hotel Gabbiano
fill Località: Camogli
press Salva
keys Escape
press Trova
press Altre condizioni
type Località
keys Return
type Parma|Genova
keys Return
see Località Parma|Genova
picture conditions
keys Return Backspace
click & inizia
type cam
press OK
see Condizioni attive
keys Return
rows 2
row 1: Bar Aurora
