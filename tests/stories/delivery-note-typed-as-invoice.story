# Whoever types an invoice of what a delivery note has brought is asked first: the goods would leave twice.
today 31/03/2026
steps sell
    keys Ctrl+N
    fill Cliente: C00002
    fill Tipo: #
    fill-cell 1 Articolo: TAZ
    fill-cell 1 Quantità: 3
    fill-cell 2 Articolo: MAC
steps save and go back
    keys Ctrl+S
    row 1: Del DdT 1, da fatturare MAC, TAZ (31/03/2026)
    keys Return
    see è ancora da fatturare
    keys Return
begin in counter
choose Vendite > Documenti di vendita
do sell: DT
fill-cell 2 Quantità: 1
keys F9 Return Return Escape
see Da fatturare
do sell: FT
fill-cell 2 Quantità: 1
do save and go back
# So is who lets them leave once.
fill Causale:
do save and go back
# And who sells a part of them.
fill-cell 1 Quantità: 2
do save and go back
# Hours are no question: goods are never part of them.
fill-cell 1 Articolo: POSA
fill-cell 1 Quantità: 2
fill-cell 2 Articolo: POSA
fill-cell 2 Quantità: 1
keys Ctrl+S
see Salvato
