# Who says what of an order will never be delivered hears that a colleague has delivered it meanwhile.
today 31/03/2026
begin in counter
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 3
keys F9 Return Escape
see Confermato
choose Archivi > Chiudi tutte le finestre
open the network
at anna
start --client
press È la stessa
choose Ordini > Ordini clienti
open Gabbiano
press Modifica
fill-cell 1 Non evadibile: 2
at server
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: DT
fill Cliente: C00002
fill Da ordine n.: 1
fill-cell 1 Quantità: 2
keys Ctrl+S
see Salvato
at anna
keys Ctrl+S
see Non evadibile supera quanto resta da evadere
keys Escape
cell 1 Da evadere:
fill-cell 1 Non evadibile: 1
keys Ctrl+S
see Salvato
see Evaso
