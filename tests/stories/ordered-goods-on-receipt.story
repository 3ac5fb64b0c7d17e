# What a customer has ordered is sold on a fiscal receipt: it is delivered at its price, and the rest of a job stays ordered.
today 31/03/2026
screen 1366 768
steps show
    choose Archivi > Chiudi tutte le finestre
    choose #
steps sell
    do show: Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: RF
    fill Cliente: C00002
begin in receipts
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
fill-cell 1 Prezzo: 170
fill-cell 2 Articolo: POSA
fill-cell 2 Quantità: 1
fill-cell 2 Prezzo: 500
keys F9 Return Escape
see Confermato

do sell
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
keys Ctrl+S
row 1: Ordinata
keys Return
see Salvato
cell 1 Prezzo: 170,00

do sell
fill-cell 1 Articolo: POSA
fill-cell 1 Quantità: 1
fill-cell 1 Prezzo: 200
keys Ctrl+S
row 1: Ordinata
keys Return
press È una parte
see Salvato
do sell
fill Da ordine n.: 1
cell 1 Prezzo: 300,00
