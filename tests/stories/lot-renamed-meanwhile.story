# A storekeeper corrects the code of a lot while a colleague sells from it: her goods leave that lot.
today 31/03/2026
begin in stockroom
choose Magazzino > Movimenti di magazzino
keys Ctrl+N
fill Causale: ACQ
fill-cell 1 Articolo: CAF
fill-cell 1 Quantità: 10
press Lotti…
fill-cell 1 Lotto o matricola: L1
fill-cell 1 Quantità: 10
fill-cell 1 Scadenza: 30/06/2026
keys Ctrl+S Ctrl+S
see Salvato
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
fill-cell 1 Quantità: 4
press Lotti…
fill-cell 1 Lotto o matricola: L1
fill-cell 1 Quantità: 4
keys Ctrl+S
at server
choose Magazzino > Lotti
open L1
press Modifica
fill Lotto o matricola: L12
keys Ctrl+S
see Salvato: L12
at anna
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Lotti
rows 1
row 1: L12 30/06/2026 6
