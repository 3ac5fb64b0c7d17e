# Who leaves the print panel of an invoice standing keeps the numbers from a colleague for two minutes only.
today 31/03/2026
begin in counter
open the network
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Cliente: C00001
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 4
keys F9
open Altra merce
see Sulla stampante

at anna
start --client
press È la stessa
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
keys Ctrl+S
while F9: at server

seconds pass 125
seconds pass 5
seconds pass 5
seconds pass 5
see Un altro utente aspettava i numeri di questo tipo
press OK
at anna
keys Return Return Escape
see Confermato
field Numero: 1
at server
keys F9 Return Return Escape
see Confermato
field Numero: 2
