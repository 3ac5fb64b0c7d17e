# A customer's own machine goes back after its repair, while he still has one of ours on loan: the note gives back his, and ours stays ours.
today 31/03/2026
steps show
    choose Archivi > Chiudi tutte le finestre
    choose #
steps deliver
    do show: Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: DT
    fill Cliente: C00002
    fill Causale: #
    fill-cell 1 Articolo: MAC
    fill-cell 1 Quantità: 1
begin in counter
choose Magazzino > Movimenti di magazzino
keys Ctrl+N
fill Causale: TERE
fill Cliente/fornitore: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
keys Ctrl+S
see Salvato
do deliver: VIS
keys F9 Return Return Escape
see Confermato
do deliver: TERU
fill-cell 2 Articolo: POSA
fill-cell 2 Quantità: 2
keys Ctrl+S
see Salvato
do show: Magazzino > Articoli
open MAC
press Depositi
cell 1 Quantità: 5
cell 5 Quantità: 1
