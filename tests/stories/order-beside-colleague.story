# An order is printed as it is stored while a colleague changes it, and isn't called saved once he has deleted it.
today 31/03/2026
begin in counter
open the network
at anna
start --client
press È la stessa
choose Ordini > Ordini clienti
open Bar Aurora
press Modifica
at server
choose Ordini > Ordini clienti
open Bar Aurora
keys F9 Return
printed Conferma d'ordine 1
keys Escape Escape
at anna
keys Escape Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 2
keys Ctrl+S
see Salvato
at server
seconds pass 5
open Hotel Gabbiano
to-cell 1 Prezzo
at anna
keys Escape
press Elimina
press Elimina
at server
seconds pass 5
keys F9
see L'ordine non è stato confermato.
