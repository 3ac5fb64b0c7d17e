# A piece has come free of charge, beside those on order: it costs nothing, also once the others have the order's price.
today 31/03/2026
begin in counter
choose Magazzino > Movimenti di magazzino
keys Ctrl+N
fill Causale: ACQ
fill Cliente/fornitore: F00004
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
fill-cell 1 Valore unitario: 0
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre

choose Ordini > Ordini a fornitori
keys Ctrl+N
fill Fornitore: F00004
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 3
fill-cell 1 Prezzo: 76
keys F9 Return Escape
see Confermato
choose Archivi > Chiudi tutte le finestre

choose Magazzino > Movimenti di magazzino
open ACQ
press Modifica
fill-cell 2 Articolo: MAC
fill-cell 2 Quantità: 3
fill-cell 3 Articolo: MAC
fill-cell 3 Quantità: 2
fill-cell 3 Valore unitario: 0
keys Ctrl+S
row 1: Ordinata
keys Return
see Salvato
cell 1 Valore unitario:
cell 2 Valore unitario: 76,00
cell 3 Valore unitario:
choose Archivi > Chiudi tutte le finestre

# So it does where the order awaits more than has come
choose Ordini > Ordini a fornitori
keys Ctrl+N
fill Fornitore: F00004
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 5
fill-cell 1 Prezzo: 76
keys F9 Return Escape
see Confermato
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Movimenti di magazzino
keys Ctrl+N
fill Causale: ACQ
fill Cliente/fornitore: F00004
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
fill-cell 1 Valore unitario: 0
fill-cell 2 Articolo: MAC
fill-cell 2 Quantità: 3
keys Ctrl+S
row 1: Ordinata
keys Return
see Salvato
press Precedente
cell 1 Valore unitario:
cell 2 Valore unitario: 76,00
quit
