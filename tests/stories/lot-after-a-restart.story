# The server is started anew while the window of a row's lots is open: the lot typed then is found.
today 31/03/2026
begin in stockroom
choose Magazzino > Movimenti di magazzino
keys Ctrl+N
fill Data: 05/03/2026
fill Causale: ACQ
fill-cell 1 Articolo: CAF
fill-cell 1 Quantità: 12
keys F3
type a1
keys Return
type 12
keys Return Return
type 30/06/2026
keys Return
keys Ctrl+S Ctrl+S
see Salvat
choose Archivi > Chiudi tutte le finestre
open the network
at anna
start --client
press È la stessa
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: DT
fill Cliente: C00002
fill-cell 1 Articolo: CAF
fill-cell 1 Quantità: 5
keys F3
at server
kill
start again STOCKROOM
at anna
type a1
keys Return
not see Questo codice non è in archivio
cell 1 Lotto o matricola: A1
cell 1 Scadenza: 30/06/2026
