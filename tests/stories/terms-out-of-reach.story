# Who types an article while the server is away gets the customer's price once it is back, and never the usual one.
today 31/03/2026
begin in counter
choose Vendite > Classi di sconto
keys Ctrl+N
fill Cliente/fornitore: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Prezzo netto: 150
keys Ctrl+S
see Salvato
open the network

at anna
start --client
press È la stessa
choose Vendite > Documenti di vendita
keys Ctrl+N
type C00003
keys Return
type MAC
keys Return Escape
press Abbandona
keys Ctrl+N
type C00002
keys Return

at server
kill
at anna
type MAC
keys Return
see Il collegamento con il server è interrotto

at server
start again COUNTER
at anna
keys Return
seconds pass 10
keys Return
type 2
keys Return
cell 1 Prezzo: 150,00
