# Cups in stock stay there when their movements are consolidated, though their article was marked as deleted before. So do
# the coffee mills, whose article somebody deletes afterwards.
today 31/03/2026
begin in moved
choose Magazzino > Articoli
open TAZ
keys Escape
press Elimina
press Segna
close
choose Magazzino > Schede degli articoli
pick Tipo di stampa: Definitiva
press Stampa
keys Shift+Ctrl+Return
press OK
press Rendi definitiva
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Consolidamento delle giacenze
fill Fino al: 24/03/2026
press Consolida
press Avvia
see Movimenti consolidati: 8.
keys Return
close
choose Magazzino > Articoli
rows 3
open MAC
keys Escape
press Elimina
press Segna
rows 3
close
choose Magazzino > Giacenze e valorizzazione
press Stampa
press Avvia
printed MAC | Macinacaffè | PZ | 4,00
printed TAZ | Tazzine | PZ | 43,00
printed Totale | 1.636,80 | 1.690,00
