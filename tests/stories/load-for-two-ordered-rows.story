# An order has one article twice, for two days, and whoever loads both types it once: then the order is done.
today 31/03/2026
begin in stockroom
choose Ordini > Ordini a fornitori
keys Ctrl+N
fill Fornitore: F00005
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 5
fill-cell 1 Prezzo: 90
fill-cell 2 Articolo: MAC
fill-cell 2 Quantità: 5
fill-cell 2 Prezzo: 80
keys F9 Return Escape
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Movimenti di magazzino
keys Ctrl+N
fill Causale: ACQ
fill Cliente/fornitore: F00005
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 10
fill Da ordine n.: 1
keys Return
cell 1 Quantità: 5
cell 1 Valore unitario: 90,00
cell 2 Valore unitario: 80,00
keys Escape
press Abbandona
# A typed price is that of both
keys Ctrl+N
fill Causale: ACQ
fill Cliente/fornitore: F00005
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 12
fill-cell 1 Valore unitario: 85
fill Da ordine n.: 1
keys Return
cell 1 Valore unitario: 85,00
cell 2 Quantità: 7
cell 2 Valore unitario: 85,00
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre
choose Ordini > Ordini a fornitori
row 2: Evaso
