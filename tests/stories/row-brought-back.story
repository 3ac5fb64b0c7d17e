# A row that was removed by mistake comes back with all that it had, and with its order's deposit.
today 12/03/2026
begin in counter
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 10
fill-cell 1 Sconto: 10
fill-cell 2 Articolo: MAC
fill-cell 2 Quantità: 1
to-cell 1 Articolo
keys Ctrl+E
field Totale: 231,80
keys Ctrl+Z
cell 1 Articolo: TAZ
cell 1 Quantità: 10
cell 1 Sconto: 10
field Totale: 478,85
keys Ctrl+E Ctrl+E
cell 1 Articolo:
keys Ctrl+Z Ctrl+Z
cell 1 Articolo: TAZ
cell 2 Articolo: MAC
field Totale: 478,85
keys Ctrl+S
see Salvato
