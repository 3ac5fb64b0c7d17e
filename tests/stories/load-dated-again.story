# A load's day is emptied and typed again: what was typed by hand stays, what was proposed is that of the new day.
today 31/03/2026
begin in stockroom
choose Magazzino > Articoli
open MAC
press Modifica
press Acquisto
fill Fornitore: F00004
fill Prezzo di acquisto: 100
fill Offerta del fornitore/Prezzo di acquisto: 80
fill Offerta del fornitore/Dal: 01/03/2026
fill Offerta del fornitore/Al: 15/03/2026
keys Ctrl+S
see Salvat
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Movimenti di magazzino
keys Ctrl+N
fill Data: 10/03/2026
fill Causale: ACQ
fill Cliente/fornitore: F00004
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 2
cell 1 Valore unitario: 80,00
fill-cell 1 Valore unitario: 100
fill Data:
fill-cell 2 Articolo: MAC
fill-cell 2 Quantità: 1
cell 2 Valore unitario: 80,00
fill Data: 13/03/2026
cell 1 Valore unitario: 100,00
cell 2 Valore unitario: 80,00
fill Data:
fill Data: 20/03/2026
cell 1 Valore unitario: 100,00
cell 2 Valore unitario: 100,00

# So it is when the day, or the supplier, was a slip that had proposed the same price.
fill Data: 13/03/2026
cell 1 Valore unitario: 100,00
cell 2 Valore unitario: 80,00
fill Cliente/fornitore: F00001
fill Cliente/fornitore: F00004
cell 1 Valore unitario: 100,00
cell 2 Valore unitario: 80,00
