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

# Letters that are a field's whole name mean that field, though another one that begins so stands before it.
quit
begin in counter
choose Magazzino > Articoli
press Trova
press Altre condizioni
type Prezzo
keys Return
type >100
keys Return
press OK
press Trova
field Codice: MAC

# Letters that no field begins with choose none: what follows them would be asked of another one.
close
press Trova
press Altre condizioni
type Zucchero
see nessun campo comincia con “Zucchero”
keys Return
see Altre condizioni
