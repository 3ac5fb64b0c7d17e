# Each count keeps the day that it was made on, whatever is counted later.
today 31/03/2026
begin in moved
choose Magazzino > Inventario fisico
fill Data del conteggio: 10/03/2026
press Stampa
press Avvia
printed TAZ | Tazzine | 70,00
picture inventory-sheet
close
pick Nei conteggi proponi la giacenza: Sì
press Conteggi
cell 2 Giacenza: 70
cell 2 Contato: 70
picture inventory-earlier-counts
keys Escape
pick Nei conteggi proponi la giacenza: No
press Conteggi
fill-cell 2 Contato: 70
keys Ctrl+S
fill Data del conteggio: 31/03/2026
press Conteggi
fill-cell 3 Contato: 55
keys Ctrl+S
pick Stampa: Differenze
press Stampa
press Avvia
printed ZUC | 60,00 | 55,00 | -5,00
not printed TAZ
close

# The same quantity, counted again
press Conteggi
fill-cell 2 Contato: 70
keys Ctrl+S
press Stampa
press Avvia
printed TAZ | 43,00 | 70,00 | 27,00
close

# What was counted later is held against an earlier stock only when that is meant
fill Data del conteggio: 10/03/2026
press Stampa
see Articoli contati dopo il 10/03/2026: 2.
picture inventory-earlier-day
press Confronta
press Avvia
printed ZUC | 55,00
not printed TAZ
close
close

# On the article's card, 0 is a count and a blank is none
choose Magazzino > Articoli
open MAC
press Modifica
click Depositi
fill-cell 1 Contato: 0
picture article-count
keys Ctrl+S
keys Escape
close
choose Magazzino > Inventario fisico
pick Stampa: Differenze
press Stampa
press Avvia
printed MAC | 4,00 | 0,00 | -4,00
close

# A count is typed as any quantity, and as the stock is shown beside it
press Conteggi
fill-cell 1 Contato: 1,2,3
see Scrivi un numero
fill-cell 1 Contato: 800123456789
see troppo grande
keys Escape
press Abbandona
press Conteggi
fill-cell 1 Contato: 1.250
fill-cell 2 Contato: 41.5
fill-cell 3 Contato: 1.250,5
keys Ctrl+S
press Stampa
press Avvia
printed MAC | 4,00 | 1.250,00
printed TAZ | 43,00 | 41,50
printed ZUC | 60,00 | 1.250,50
close

# Last year's stock is corrected in last year
fill Data del conteggio: 31/12/2025
press Conteggi
see La data è fuori dall'esercizio in cui lavori
picture inventory-last-year
keys Escape
quit
