# Two of four ordered machines are delivered and wait for their invoice. Somebody types all four: the note keeps its two, and the order gives the others.
today 31/03/2026
screen 1366 768
steps show
    choose Archivi > Chiudi tutte le finestre
    choose #
begin in counter
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 4
fill-cell 1 Prezzo: 170
keys F9 Return Escape
see Confermato
keys F6
press Evadi
fill Tipo: DT
fill-cell 1 Quantità: 2
keys F9 Return Return Escape
see Da fatturare
do show: Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: FT
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 4
keys F9
row 1: Del DdT 1, da fatturare
row 2: Ordinata, da consegnare
keys Return
see Ciò che è nel DdT 1
keys Return
row 1: Ordinata, da consegnare
rows 2
keys Return
keys Return Return Escape
see Confermato
cell 1 Quantità: 2
cell 1 Prezzo: 170,00
do show: Ordini > Ordini clienti
row 2: Evaso
do show: Magazzino > Articoli
open MAC
press Depositi
cell 1 Quantità: 2
