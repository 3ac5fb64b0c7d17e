# Goods go back to their supplier by "Reso a fornitore": what stays is worth what it cost.
today 31/03/2026
begin in stockroom
choose Magazzino > Movimenti di magazzino
keys Ctrl+N
fill Data: 03/03/2026
fill Causale: ACQ
fill Cliente/fornitore: F00004
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 30
fill-cell 1 Valore unitario: 10
keys Ctrl+S
open Altra merce
see Salvato
keys Ctrl+N
pick Tipo: Scarico
fill Data: 10/03/2026
fill Causale: RESF
fill Cliente/fornitore: F00004
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 20
cell 1 Valore unitario: 10,00
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Stampe > Giacenze e valorizzazione
pick Stampa: Giacenze valorizzate
fill Giacenze al: 31/03/2026
press Stampa
press Avvia
printed Totale | 100,00 | 100,00
keys Escape

# His invoice names another price than the delivery note: what went back cost that, too.
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Movimenti di magazzino
open 03/03/2026
press Modifica
fill-cell 1 Valore unitario: 12
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Stampe > Giacenze e valorizzazione
pick Stampa: Giacenze valorizzate
fill Giacenze al: 31/03/2026
press Stampa
press Avvia
printed Totale | 120,00 | 120,00
keys Escape

# The wrong supplier was typed, whose cups cost another price.
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Movimenti di magazzino
keys Ctrl+N
fill Data: 11/03/2026
fill Causale: ACQ
fill Cliente/fornitore: F00005
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 5
fill-cell 1 Valore unitario: 11
keys Ctrl+S
see Salvato
keys Ctrl+N
pick Tipo: Scarico
fill Data: 12/03/2026
fill Causale: RESF
fill Cliente/fornitore: F00004
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 2
cell 1 Valore unitario: 12,00
fill Cliente/fornitore: F00005
cell 1 Valore unitario: 11,00
keys Ctrl+S
see Salvato

# What stays has the price of its own load, also by FIFO: ten at 12,00, and three at 11,00.
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Stampe > Giacenze e valorizzazione
pick Valore a: FIFO e LIFO
press Stampa
press Avvia
printed TAZ | 153,00 | 153,00
