# Ten grinders came with a note without prices. Who makes their day final, or registers the year's stock, hears that nobody has typed them since.
today 31/12/2026
begin in moved
choose Magazzino > Movimenti di magazzino
keys Ctrl+N
fill Data: 28/12/2026
fill Causale: ACQ
fill Cliente/fornitore: F00005
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 10
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Schede degli articoli
pick Tipo di stampa: Definitiva
press Stampa
keys Shift+Ctrl+Return
press OK
see 28/12/2026, Officina Belli, MAC
picture final-cards-without-price
press Annulla
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Aggiornamento del libro inventario
pick Stampa: Stampa e registra
press Stampa
press Avvia
see 28/12/2026, Officina Belli, MAC
press Annulla
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Movimenti di magazzino
open 28/12/2026
press Modifica
fill-cell 1 Valore unitario: 90
keys Ctrl+S
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Aggiornamento del libro inventario
pick Stampa: Stampa e registra
press Stampa
press Avvia
see Articoli registrati nel libro inventario
keys Return
# The supplier's invoice has another price: the book doesn't follow by itself, and says so.
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Movimenti di magazzino
open 28/12/2026
press Modifica
fill-cell 1 Valore unitario: 97
keys Ctrl+S
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Aggiornamento del libro inventario
press Stampa
press Avvia
printed MAC | 14,00 | 14,00 | 95,00 | 90,00 | **
