# A customer has ordered five cups, or has them on trial, and takes a box of twelve. The document counts pieces: nobody delivers 0,42 boxes.
today 31/03/2026
steps show
    choose Archivi > Chiudi tutte le finestre
    choose #
steps cups
    do show: Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: #
    fill Cliente: C00002
    fill-cell 1 Articolo: TAZ
steps box
    fill-cell 1 U.m.: CF
    fill-cell 1 Quantità: 1
    keys Ctrl+S
begin in stockroom
choose Magazzino > Articoli
do show: Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 5
fill-cell 1 Prezzo: 20
keys F9 Return Escape
see Confermato
do cups: DT
do box
row 1: Ordinata, da consegnare
keys Return
see Salvato
cell 1 U.m.: PZ
cell 1 Quantità: 5
cell 1 Prezzo: 20,00
cell 2 U.m.: PZ
cell 2 Quantità: 7
cell 2 Prezzo: 22,50

do show: Magazzino > Movimenti di magazzino
keys Ctrl+N
fill Causale: ACQ
fill Cliente/fornitore: F00004
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 60
keys Ctrl+S
open Altra merce
see Salvat
do cups: DT
fill Causale: VIS
fill-cell 1 Quantità: 5
keys F9 Return Return Escape
see Confermat
do cups: FT
do box
open In prova da lui
keys Return
row 1: Di un DdT da confermare
keys Escape
cell 1 U.m.: CF
cell 1 Quantità: 1
cell 1 Prezzo: 270,00
keys Ctrl+S
open In prova da lui
keys Return
open Altra merce
see Salvato
cell 1 U.m.: PZ
cell 1 Quantità: 7
press Successivo
cell 1 U.m.: PZ
cell 1 Quantità: 5
