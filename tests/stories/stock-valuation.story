# At the end of the month the stock is valued in four ways, and the cards say how it came about.
today 31/03/2026
begin in moved
choose Magazzino > Stampe > Giacenze e valorizzazione
fill Giacenze al: 31/03/2026
picture stock-list-panel
press Stampa
press Avvia
printed MAC | 4,00 | 84,00 | 336,00 | 90,00 | 360,00
printed TAZ | 43,00 | 9,60 | 412,80
printed ZUC | 60,00 | 14,80 | 888,00
printed Totale | 1.636,80 | 1.690,00
picture of page stock-valued
close
pick Valore a: FIFO e LIFO
press Stampa
press Avvia
printed MAC | 4,00 | 360,00 | 360,00
printed TAZ | 43,00 | 430,00 | 390,00
printed ZUC | 60,00 | 900,00 | 880,00
printed Totale | 1.690,00 | 1.630,00
close
pick Con il dettaglio dei movimenti: Sì
press Stampa
press Avvia
printed Totale TAZ | 43,00 | 430,00 | 390,00
picture of page stock-layers
close
close

choose Magazzino > Articoli
open MAC
press Stampe…
type s
printed Totale | 11,00 | 7,00 | 4,00
picture of page stock-card
close
keys Escape
close

choose Magazzino > Stampe > Schede degli articoli
picture stock-card-panel
press Stampa
press Avvia
printed pages 3
close
close

choose Magazzino > Articoli
open MAC
press Stampe…
type s
printed Totale | 11,00 | 7,00 | 4,00
quit
