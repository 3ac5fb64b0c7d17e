# What was sold in the month: by article, by customer and article, and against what was bought.
today 31/03/2026
begin in moved
choose Magazzino > Stampe > Statistiche di magazzino
pick Raggruppa per: Articolo
pick Classifica dei primi 48: Sì
picture statistics-panel
press Stampa
press Avvia
printed MAC | Macinacaffè | 7,00 | 1.219,80
printed Totale generale | 104,00 | 3.388,93 | 100,00
picture of page statistics-ranking
close

pick Raggruppa per: Cliente o fornitore
pick E poi per: Articolo
pick Con le singole righe: Sì
press Stampa
press Avvia
printed 23/03/2026 | Mov. 7 | 15,00 | 303,75
printed Totale | 1.691,25 | 49,90
picture of page statistics-two-levels
close

pick Raggruppa per: Articolo
pick E poi per: Nient'altro
pick Classifica dei primi 48: No
pick Con giacenze: Sì
click Causali
pick Giacenza iniziale: Sì
pick Acquisto: Sì
picture statistics-causals
press Stampa
press Avvia
printed ZUC | 100,00 | 14,80 | 1.480,00 | 40,00
picture of page statistics-with-stock
close
close
