# Who confirms an invoice whose causal was emptied reads that its goods stay in stock.
today 12/03/2026
begin in counter
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Cliente: C00002
fill Causale:
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 2
keys F9 Return
see Manca la causale: la merce non esce dalla giacenza
keys Escape
press Modifica
fill Causale: VEN
keys F9 Return
see confermi?
not see Manca la causale
