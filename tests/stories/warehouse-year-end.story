# The warehouse's year end: count, inventory book, valuation, carry-over; then the old year's movements go.
today 15/01/2026
begin in yearend
choose Archivi > Cambia esercizio
choose Magazzino > Inventario fisico
pick Nei conteggi proponi la giacenza: Sì
press Conteggi
fill-cell 2 Contato: 40
keys Ctrl+S
pick Elenco: Differenze
pick Registra le rettifiche: Sì
fill Data delle rettifiche: 31/12/2025
press Stampa
press Avvia
see Articoli rettificati: 1
keys Return
close
close

choose Magazzino > Aggiornamento del libro inventario
pick Elenco: Stampa e registra
press Stampa
press Avvia
see Articoli registrati nel libro inventario: 2
keys Return
printed TAZ | Tazzine | 40,00 | 10,00
picture of page inventory-book
close
close
choose Magazzino > Libro inventario
open Tazzine
cell 1 Anno: 2025
cell 1 Rimanenza: 40
cell 10 Anno: 2034
picture inventory-card
press Modifica
fill-cell 1 Ultimo costo: 11
press Salva
choose Archivi > Chiudi tutte le finestre

choose Magazzino > Rimanenze finali
field Anno: 2025
pick Valutazione: Ultimo costo
pick Chiudi l'inventario e riporta le rimanenze: Sì
field Data del riporto: 01/01/2026
picture closing-stock-panel
press Stampa
press Avvia
press Chiudi l'inventario
see Movimenti di riporto: 1
keys Return
printed Rimanenze finali 2025 | 920,00
picture of page closing-stock
close
field Anno: 2026
close

# Only what is definitive is consolidated
choose Magazzino > Consolidamento delle giacenze
fill Fino al: 31/12/2025
see non sono definitivi
fill Fino al:
choose Archivi > Chiudi tutte le finestre

choose Archivi > Cambia esercizio
choose Magazzino > Giornale di magazzino
press Stampa
press Avvia
printed 01/01/2026 | INIZ | MAC | 6,00
printed TAZ | 40,00
close
close
quit
