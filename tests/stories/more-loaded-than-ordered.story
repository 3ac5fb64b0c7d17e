# A supplier sends more than was ordered. The order gets what it awaits, at its price; the others stay on a row of their own.
today 31/03/2026
steps show
    choose Archivi > Chiudi tutte le finestre
    choose #
begin in counter
choose Ordini > Ordini a fornitori
keys Ctrl+N
fill Fornitore: F00004
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 10
fill-cell 1 Prezzo: 70
keys F9 Return Escape
see Confermato
do show: Magazzino > Movimenti di magazzino
keys Ctrl+N Ctrl+1
fill Causale: ACQ
fill Cliente/fornitore: F00004
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 12
keys Ctrl+S
see Ordinata
keys Return
see Salvato
keys Escape
open Ingrosso
press Modifica
cell 1 Quantità: 10
cell 1 Valore unitario: 70,00
cell 2 Quantità: 2
cell 2 Valore unitario: 70,00
keys Escape
do show: Ordini > Ordini a fornitori
row 1: Evaso
