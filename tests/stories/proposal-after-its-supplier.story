# Nothing is ordered from a supplier who has been deleted: what he brought stands among the goods without a supplier.
today 31/03/2026
begin in reordering
choose Archivi > Clienti e fornitori
open F00004
keys Escape
press Elimina
press Segna
close
choose Ordini > Proposta degli acquisti
pick Crea gli ordini dopo la stampa: Sì
press Proponi
press Avvia
see Articoli non ordinati perché manca il fornitore: 1
keys Return
printed Senza fornitore
printed CAF | Caffè in grani | KG | 0,00 | 30,00 | 50,00 | 50,00
close
close
choose Ordini > Ordini a fornitori
rows 0
