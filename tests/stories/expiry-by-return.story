# A new lot and its expiry, typed by Return, which leads to the date of production first.
today 05/03/2026
begin in stockroom
choose Magazzino > Movimenti di magazzino
keys Ctrl+N
fill Causale: ACQ
fill-cell 1 Articolo: CAF
fill-cell 1 Quantità: 100
keys F3
type L2701
keys Return Return
type 31/12/2027
keys Return
cell 1 Scadenza: 31/12/2027
fill-cell 1 Produzione: 01/02/2026
cell 1 Scadenza: 31/12/2027
cell 1 Produzione: 01/02/2026

# The carton says something else: the dates alone are corrected.
keys Ctrl+S
keys F3
fill-cell 1 Scadenza: 31/01/2028
keys Ctrl+S
keys F3
cell 1 Scadenza: 31/01/2028
