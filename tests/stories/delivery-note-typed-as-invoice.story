# Whoever types an invoice of what a delivery note has brought is asked first: the goods would leave twice.
today 31/03/2026
steps sell
    keys Ctrl+N
    fill Cliente: C00002
    fill Tipo: #
    fill-cell 1 Articolo: TAZ
    fill-cell 1 Quantità: 3
    fill-cell 2 Articolo: MAC
begin in counter
choose Vendite > Documenti di vendita
do sell: DT
fill-cell 2 Quantità: 1
keys F9 Return Return Escape
see Da fatturare
do sell: FT
fill-cell 2 Quantità: 1
keys Ctrl+S
see Il DdT 1 del 31/03/26 è ancora da fatturare
keys Return
# So is who lets them leave once.
fill Causale:
keys Ctrl+S
see Il DdT 1 del 31/03/26 è ancora da fatturare
keys Return
# Other goods are no question.
fill-cell 2 Quantità: 2
keys Ctrl+S
see Salvato
