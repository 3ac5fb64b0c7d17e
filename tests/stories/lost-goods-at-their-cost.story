# Goods that are thrown away, used up or given away are worth what they cost, as those that a count misses are: a year's
# losses came to nothing. A supplier's price that somebody has written comes first.
today 31/03/2026
steps cost
    cell 1 Valore unitario: #
begin in counter
choose Magazzino > Movimenti di magazzino
keys Ctrl+N Ctrl+2
fill Causale: RETS
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 2
do cost: 9,00
fill Causale: VEN
do cost: 22,50
fill Causale: CONS
do cost: 9,00
keys Ctrl+S
see Salvat
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Articoli
open TAZ
press Modifica
press Acquisto
fill Fornitore: F00004
fill Prezzo di acquisto: 10
keys Ctrl+S
see Salvat
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Movimenti di magazzino
keys Ctrl+N Ctrl+2
fill Causale: OMAG
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 1
do cost: 10,00
