# An importer's supplier asks for dollars. His price stands on the article's card in euro, which says so: 7 dollars typed there became 7,70 in the next order.
today 31/03/2026
begin in counter
choose Magazzino > Articoli
open MAC
press Modifica
press Acquisto
fill Prezzo di acquisto: 7
keys Shift+Tab
focus Prezzo di acquisto
see In euro

# So does what a load costs: the order is in dollars, and 720 typed from its bill were 720 euro.
keys Escape
press Abbandona
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Movimenti di magazzino
keys Ctrl+N
fill Causale: ACQ
fill Cliente/fornitore: F00004
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
to-cell 1 Valore unitario
see In euro
press Altri dati
fill Spese di trasporto: 40
keys Shift+Tab
focus Spese di trasporto
see Non entra nel costo
