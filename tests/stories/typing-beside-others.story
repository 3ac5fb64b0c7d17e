# What somebody is typing stays, whatever a colleague saves meanwhile.
today 31/03/2026
begin in shelves
open the network
at anna
start --client
press È la stessa
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: ZUC
fill-cell 1 Quantità: 12
to-cell 1 Prezzo
type 2
at server
choose Magazzino > Articoli
open MAC
press Modifica
fill Prezzo: 191
keys Ctrl+S
at anna
seconds pass 5
type 7
keys Return
cell 1 Prezzo: 27,00

# A quantity that is typed over, and a description that goes on where the caret was put
to-cell 1 Quantità
type 3
at server
press Modifica
fill Prezzo: 192
keys Ctrl+S
at anna
seconds pass 5
keys Return
cell 1 Quantità: 3
to-cell 1 Descrizione
keys End
at server
press Modifica
fill Prezzo: 193
keys Ctrl+S
at anna
seconds pass 5
type  di canna
keys Return
cell 1 Descrizione: Zucchero di canna
