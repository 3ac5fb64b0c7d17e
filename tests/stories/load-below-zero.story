# Too much was loaded; the rest is taken back by a load below zero, whose value the program knows.
today 31/03/2026
begin in stockroom
choose Magazzino > Movimenti di magazzino
keys Ctrl+N
fill Data: 05/03/2026
fill Causale: ACQ
fill Cliente/fornitore: F00004
fill-cell 1 Articolo: TAZ
fill-cell 1 U.m.: PZ
fill-cell 1 Quantità: 10
fill-cell 1 Valore unitario: 100
keys Ctrl+S
open Altra merce
fill Data: 12/03/2026
fill Causale: RETC
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: -5
cell 1 Valore unitario: 100,00
keys Ctrl+S
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Stampe > Giacenze e valorizzazione
pick Valore a: FIFO e LIFO
press Stampa
press Avvia
printed TAZ | 500,00 | 500,00
keys Escape

# Thirty came in the place of three. What goes back is proposed at their cost, not at the average.
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Movimenti di magazzino
keys Ctrl+N
fill Data: 16/03/2026
fill Causale: ACQ
fill Cliente/fornitore: F00004
fill-cell 1 Articolo: TAZ
fill-cell 1 U.m.: PZ
fill-cell 1 Quantità: 30
fill-cell 1 Valore unitario: 130
keys Ctrl+S
open Altra merce
keys Ctrl+N
fill Data: 17/03/2026
fill Causale: RETC
fill-cell 1 Articolo: TAZ
fill-cell 1 U.m.: PZ
fill-cell 1 Quantità: -27
cell 1 Valore unitario: 130,00
keys Ctrl+S

# One box of four goes back, at the price of a box.
keys Ctrl+N
fill Data: 18/03/2026
fill Causale: ACQ
fill Cliente/fornitore: F00004
fill-cell 1 Articolo: TAZ
fill-cell 1 U.m.: CF
fill-cell 1 Quantità: 4
fill-cell 1 Valore unitario: 100
keys Ctrl+S
open Altra merce
keys Ctrl+N
fill Data: 19/03/2026
fill Causale: RETC
fill-cell 1 Articolo: TAZ
fill-cell 1 U.m.: CF
fill-cell 1 Quantità: -1
cell 1 Valore unitario: 100,00
keys Ctrl+S
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Stampe > Giacenze e valorizzazione
pick Valore a: FIFO e LIFO
press Stampa
press Avvia
printed TAZ | 1.190,00 | 1.190,00
keys Escape

# The invoice names another price than the delivery note: the box that went back is still one of the four.
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Movimenti di magazzino
open 18/03/2026
press Modifica
fill-cell 1 Valore unitario: 112
keys Ctrl+S
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Stampe > Giacenze e valorizzazione
pick Valore a: FIFO e LIFO
press Stampa
press Avvia
printed TAZ | 1.226,00 | 1.226,00
quit
