# An order commits what it awaits and never less than nothing, however much more leaves with it.
today 31/03/2026
begin in counter
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 2
keys F9 Return Escape
keys F6
press Evadi
cell 1 Impegnato: 0
fill-cell 1 Quantità: 3
cell 1 Impegnato: 0
cell 1 Disponibile: 3
keys Ctrl+S
see Salvato
cell 1 Impegnato: 0
cell 1 Disponibile: 3
press Modifica
fill-cell 1 Quantità: 1
cell 1 Impegnato: 1
cell 1 Disponibile: 4
keys Ctrl+S
see Salvato
cell 1 Impegnato: 1
cell 1 Disponibile: 4
quit
