# The server is started anew while an article is looked for: it is found all the same.
today 31/03/2026
begin in counter
open the network
at anna
start --client
press È la stessa
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00002
to-cell 1 Articolo
keys F4
at server
kill
start again COUNTER
at anna
seconds pass 12
type zuc
keys Return
row 1: ZUC Zucchero
keys Return
fill-cell 1 Quantità: 3
keys Ctrl+S
see Salvato
