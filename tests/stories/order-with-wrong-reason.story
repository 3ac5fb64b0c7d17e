# An order to a supplier has the reason of a sale, by slip. Who loads its goods reads where that is put right.
today 31/03/2026
begin in counter
choose Ordini > Ordini a fornitori
keys Ctrl+N
fill Fornitore: F00004
fill Causale: VEN
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 10
fill-cell 1 Prezzo: 90
keys F9 Return Escape
see Confermato
steps load
    choose Archivi > Chiudi tutte le finestre
    choose Magazzino > Movimenti di magazzino
    keys Ctrl+N
    fill Da ordine n.: 1
do load
see correggila nell'ordine
keys Escape
press Abbandona
choose Archivi > Chiudi tutte le finestre
choose Ordini > Ordini a fornitori
open Padano
press Modifica
fill Causale: ACQ
keys Ctrl+S
see Salvato
do load
cell 1 Quantità: 10
keys Ctrl+S
see Salvato
