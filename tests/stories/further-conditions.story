# A find by conditions on any fields.
begin in preset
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
