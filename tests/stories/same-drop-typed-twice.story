# 5 boxes of cups are ordered for now and 5 for December. Both desks type the delivery note of the first ones: the second desk reads that they are in the other's note, though
# the order still awaits as many
today 05/10/2026
steps note
    choose Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: DT
    fill Cliente: C00002
    fill-cell 1 Articolo: TAZ
    fill-cell 1 Quantità: 5
    keys Ctrl+S
    keys Return
begin in counter
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 5
fill-cell 2 Articolo: TAZ
fill-cell 2 Quantità: 5
fill-cell 2 Consegna: 15/12/2026
keys F9 Return Escape
see Confermato
choose Archivi > Chiudi tutte le finestre
open the network
do note
keys F9 Return Return Escape
see Da fatturare
at anna
start --client
press È la stessa
do note
see Questa merce è già nel DdT 1: questo documento non serve.
