# Sixty boxes of cups are ordered for March at 18,00, and two for now. Fifteen leave: two are the reorder's, and who types them is asked whether the others are March's
today 05/10/2026
steps order
    choose Archivi > Chiudi tutte le finestre
    choose Ordini > Ordini clienti
    keys Ctrl+N
    fill Cliente: C00002
    fill-cell 1 Articolo: TAZ
begin in counter
choose Magazzino > Articoli
do order
fill-cell 1 Quantità: 60
fill-cell 1 Prezzo: 18
fill-cell 1 Consegna: 15/03/2027
keys F9 Return Escape
see Confermato
do order
fill-cell 1 Quantità: 2
keys F9 Return Escape
see Confermato
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: DT
fill Cliente: C00002
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 15
keys Ctrl+S
row 1: Ordinata, da consegnare Ordine 2 del 05/10/2026: 2 TAZ
keys Return
row 1: Ordinata, da consegnare Ordine 1, per il 15/03/2027: 60 TAZ
row 2: Altra merce
keys Return
see Salvat
cell 1 Prezzo: 22,50
cell 2 Quantità: 13
cell 2 Prezzo: 18,00

# So it is with what a supplier brings
steps buy
    choose Archivi > Chiudi tutte le finestre
    choose Ordini > Ordini a fornitori
    keys Ctrl+N
    fill Fornitore: F00004
    fill-cell 1 Articolo: TAZ
do buy
fill-cell 1 Quantità: 600
fill-cell 1 Prezzo: 7
fill-cell 1 Consegna: 15/02/2027
keys F9 Return Escape
see Confermato
do buy
fill-cell 1 Quantità: 60
fill-cell 1 Prezzo: 9
keys F9 Return Escape
see Confermato
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Movimenti di magazzino
keys Ctrl+N
fill Causale: ACQ
fill Cliente/fornitore: F00004
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 100
keys Ctrl+S
row 1: Ordinata Ordine 2 del 05/10/2026: 60 TAZ
keys Return
row 1: Ordinata Ordine 1, per il 15/02/2027: 600 TAZ
keys Return
see Salvat
keys Escape
open Padano
cell 1 Valore unitario: 9,00
cell 2 Valore unitario: 7,00
