# Who copies the delivery note of a gift as a credit note reads that the customer hasn't paid for it.
today 31/03/2026
begin in counter
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: DT
fill Cliente: C00002
fill Causale: OMAG
fill-cell 1 Articolo: ZUC
fill-cell 1 Quantità: 2
keys F9 Return Return Escape
see Confermato
keys Ctrl+D
fill Tipo: NC
see Questa merce era un omaggio
