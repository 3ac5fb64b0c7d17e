# What is to be delivered is read as in its order: with the points of its thousands, and half kilos with their comma.
today 31/03/2026
begin in counter
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 12500
fill-cell 2 Articolo: ZUC
fill-cell 2 Quantità: 2,5
keys F9 Return Escape
keys F6
see 2,5
see 12.500
