# 40 euro off five boxes are typed as 40 off each, which cost less: the row would be paid to the customer.
today 20/03/2026
begin in counter
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Cliente: C00002
fill Tipo: FT
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 5
fill-cell 1 Sconto: =40
fill-cell 2 Articolo: MAC
fill-cell 2 Quantità: 1
keys Ctrl+S
see Riga 1 · Tazzine
see Lo sconto supera l'importo della riga
press Annulla
fill-cell 1 Sconto: =8
cell 1 Importo: 72,50
keys Ctrl+S
see Salvato
