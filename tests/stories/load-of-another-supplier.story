# Goods are typed for the wrong supplier, who has some on order. Once he is corrected they leave his order, and cost what the next one asks.
today 31/03/2026
steps show
    choose Archivi > Chiudi tutte le finestre
    choose #
begin in stockroom
choose Magazzino > Movimenti di magazzino
keys Ctrl+N
fill Causale: ACQ
fill Cliente/fornitore: F00004
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 3
fill-cell 2 Articolo: TAZ
fill-cell 2 Quantità: 60
fill-cell 2 Valore unitario: 8
keys Ctrl+S
row 1: Ordinata
keys Return
see Salvato
do show: Ordini > Ordini a fornitori
row 1: Evaso in parte

do show: Magazzino > Movimenti di magazzino
open ACQ
cell 1 Valore unitario: 90,00
press Modifica
fill Cliente/fornitore: F00005
not see altro
cell 1 Quantità: 3
cell 1 Valore unitario:
cell 2 Valore unitario: 8,00
keys Ctrl+S
see Salvato
do show: Ordini > Ordini a fornitori
row 1: Confermato
do show: Magazzino > Articoli
open MAC
field Giacenza: 3
field In ordine: 4

# His own order is asked about again, once he is back.
do show: Magazzino > Movimenti di magazzino
open ACQ
press Modifica
fill Cliente/fornitore: F00004
keys Ctrl+S
row 1: Ordinata
keys Return
see Salvato
do show: Ordini > Ordini a fornitori
row 1: Evaso in parte

# The number of another's order, typed by slip, goes again with it.
do show: Magazzino > Movimenti di magazzino
keys Ctrl+N
fill Causale: ACQ
fill Cliente/fornitore: F00005
fill Da ordine n.: 1
see L'ordine è di un altro cliente o fornitore
keys Return
field Da ordine n.:
cell 1 Articolo:
