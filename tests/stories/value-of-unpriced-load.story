# A load whose price nobody knows yet makes the stock cheaper: the print of its value names it.
steps value
    choose Archivi > Chiudi tutte le finestre
    choose Magazzino > Stampe > Giacenze e valorizzazione
    pick Stampa: Giacenze valorizzate
    pick Valore a: #
    press Stampa
    press Avvia
today 30/04/2026
begin in emilia
choose Magazzino > Articoli
keys Ctrl+N
fill Codice: TUBO
fill Descrizione: Tubo PE 32 mm
fill Unità di misura: MT
keys Ctrl+S
see Salvat
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Movimenti di magazzino
keys Ctrl+N
fill Causale: ACQ
fill-cell 1 Articolo: TUBO
fill-cell 1 Quantità: 2000
fill-cell 1 Valore unitario: 0,62
keys Ctrl+S
see Salvato
do value: Costo medio e ultimo
not printed Carichi senza valore
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Movimenti di magazzino
keys Ctrl+N
fill Causale: ACQ
fill Cliente/fornitore: F00004
fill-cell 1 Articolo: TUBO
fill-cell 1 Quantità: 1000
keys Ctrl+S
see Salvato
do value: Costo medio e ultimo
printed 30/04/2026, Ingrosso Padano, TUBO
picture of page unpriced-load
do value: FIFO e LIFO
printed 30/04/2026, Ingrosso Padano, TUBO

# What came into another warehouse doesn't lower this one's cost: only the print of all warehouses names it.
quit
second warehouse in EMILIA: Modena
start again EMILIA
choose Magazzino > Movimenti di magazzino
keys Ctrl+N
fill Causale: ACQ
fill Magazzino: 02
fill-cell 1 Articolo: TUBO
fill-cell 1 Quantità: 10
keys Ctrl+S
see Salvato
do value: Costo medio e ultimo
printed 30/04/2026, Ingrosso Padano, TUBO
not printed 30/04/2026, TUBO
do value: FIFO e LIFO
printed 30/04/2026, TUBO
