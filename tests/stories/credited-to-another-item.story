# A credit note that names the open item of another invoice, and is worth more than that, says so before it is confirmed.
today 12/03/2026
steps sell
    keys Ctrl+N
    fill Cliente: C00002
    fill-cell 1 Articolo: #
    fill-cell 1 Quantità: 2
    keys F9 Return Return Escape
    see Confermato
begin in counter
choose Vendite > Documenti di vendita
do sell: TAZ
do sell: MAC
keys Ctrl+D
fill Tipo: NC
press Cliente
fill Causale contabile: NCVF
fill Partita: 261
keys F9 Return
see La partita 261 è solo di 54,90
keys Escape
press Modifica
press Cliente
fill Partita: 262
keys F9 Return
see confermi?
not see La partita 262
