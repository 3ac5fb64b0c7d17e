# A customer keeps what he has on trial: more of it, or what only another customer has, isn't there to be sold.
today 20/03/2026
steps lend
    keys Ctrl+N
    fill Tipo: DT
    fill Cliente: #
    fill Causale: VIS
begin in counter
choose Vendite > Documenti di vendita
do lend: C00001
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 50
keys F9 Return Return Escape
see Confermato
do lend: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 2
keys F9 Return Return Escape
see Confermato
keys Ctrl+N
fill Tipo: FT
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
keys Ctrl+S
row 1: In prova da lui MAC
keys Return
see Salvato
press Modifica
press Righe
fill-cell 2 Articolo: TAZ
fill-cell 2 Quantità: 10
keys Ctrl+S
see non basta
keys Return
cell 2 Articolo: TAZ
fill-cell 2 Articolo: MAC
fill-cell 2 Quantità: 1
fill-cell 3 Articolo: MAC
fill-cell 3 Quantità: 1
keys Ctrl+S
see lì MAC non basta
