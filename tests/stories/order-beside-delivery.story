# An order that is looked at follows the deliveries that colleagues correct.
today 31/03/2026
begin in counter
open the network
at anna
start --client
press È la stessa
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: DT
fill Da ordine n.: 1
fill-cell 1 Quantità: 20
keys Ctrl+S
see Salvato
at server
choose Ordini > Ordini clienti
open Bar Aurora
seconds pass 5
cell 1 Da evadere: 30
at anna
press Modifica
fill-cell 1 Quantità: 25
keys Ctrl+S
see Salvato
at server
seconds pass 5
cell 1 Da evadere: 25
