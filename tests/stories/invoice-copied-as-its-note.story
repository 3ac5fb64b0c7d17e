# An invoice is copied as the delivery note of its goods: it has charged their packing. What the delivery costs besides is on no invoice yet.
today 31/03/2026
begin in counter
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: FT
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 2
press Spese e acconti
fill Imballo: 5
keys F9 Return Return Escape
see Confermato
keys Ctrl+D
fill Tipo: DT
press Spese e acconti
fill Varie: 3
keys Ctrl+S
row 1: Della fattura 1
keys Return
see nemmeno le spese di 3,00
keys Return
see Salvato
