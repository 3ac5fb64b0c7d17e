# A customer wants an invoice of his fiscal receipt: it is copied, and the goods have left once.
today 31/03/2026
begin in receipts
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: RF
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
keys F9 Return Return Escape
see Confermato
keys Ctrl+D
fill Tipo: FT
keys Ctrl+S
row 1: Della ricevuta 1
keys Return
see Salvato
keys F9 Return Return Escape
see Fattura 1
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Articoli
open MAC
field Giacenza: 5
