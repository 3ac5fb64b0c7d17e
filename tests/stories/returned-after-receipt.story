# What was sold on a fiscal receipt comes back at the price that was paid for it.
today 31/03/2026
steps sell
    keys Ctrl+N
    fill Tipo: RF
    fill Cliente: C00002
    fill-cell 1 Articolo: MAC
    fill-cell 1 Quantità: #
begin in receipts
choose Vendite > Documenti di vendita
do sell: 1
fill-cell 1 Prezzo: 150
keys F9 Return Return Escape
see Confermato
do sell: -1
cell 1 Prezzo: 150,00
field Totale: -183,00
