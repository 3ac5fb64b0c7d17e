# A colleague deletes an article at the moment when an invoice with it is saved: the save is refused, and says so.
today 31/03/2026
begin in counter
open the network
at anna
start --client
press È la stessa
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: FT
fill Cliente: C00002
fill-cell 1 Articolo: POSA
fill-cell 1 Quantità: 1
fill-cell 2 Articolo: MAC
fill-cell 2 Quantità: 1
at server
choose Magazzino > Articoli
keys Home Down Down
press Elimina
press Elimina
at anna
keys Ctrl+S
see Questo codice non è in archivio
keys Return
