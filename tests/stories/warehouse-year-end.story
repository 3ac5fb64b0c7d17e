# The warehouse's year end, from the opening of the new year to the closing of the old one.
today 31/12/2026
begin in moved
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: DT
fill Cliente: C00002
fill Causale: OMAG
fill-cell 1 Articolo: ZUC
fill-cell 1 Quantità: 10
keys F9 Return Return Escape
close
quit

today 15/01/2027
start again MOVED
choose Manutenzione > Apri un nuovo esercizio…
press Procedi
press Avvia
see Il nuovo esercizio è aperto
keys Return
choose Archivi > Cambia esercizio

# What was counted corrects the stock, on the old year's last day
choose Magazzino > Inventario fisico
pick Nei conteggi proponi la giacenza: Sì
press Conteggi
fill-cell 2 Contato: 40
keys Ctrl+S
pick Stampa: Differenze
pick Registra le rettifiche: Sì
field Data del conteggio: 31/12/2026
picture inventory-panel
press Stampa
press Avvia
press Registra
see Articoli rettificati: 1
keys Return
close
close

# Only what is definitive is consolidated
choose Magazzino > Consolidamento delle giacenze
see Nessun movimento è ancora definitivo
close
choose Magazzino > Schede degli articoli
pick Tipo di stampa: Definitiva
press Stampa
keys Shift+Ctrl+Return
press OK
press Rendi definitiva
printed Rettifica in scarico | 3,00 | 40,00
choose Archivi > Chiudi tutte le finestre

choose Magazzino > Aggiornamento del libro inventario
pick Stampa: Stampa e registra
press Stampa
press Avvia
see Articoli registrati nel libro inventario: 3
keys Return
printed TAZ | Tazzine | 40,00 | 10,00
picture of page inventory-book
close
close
choose Magazzino > Libro inventario
open Tazzine
cell 1 Anno: 2026
cell 1 Rimanenza: 40
cell 10 Anno: 2035
picture inventory-card
press Modifica
fill-cell 1 Ultimo costo: 11
press Salva
choose Archivi > Chiudi tutte le finestre

choose Magazzino > Rimanenze finali
field Anno: 2026
pick Valutazione: Ultimo costo
pick Chiudi l'inventario e riporta le rimanenze: Sì
field Data del riporto: 01/01/2027
picture closing-stock-panel
press Stampa
press Avvia
press Chiudi l'inventario
see Movimenti di riporto: 1
keys Return
printed Rimanenze finali 2026 | 1.550,00
picture of page closing-stock
close
field Anno: 2027
close

# The documents go first, then the movements
choose Magazzino > Consolidamento delle giacenze
see definitivi fino al 31/12/2026
field Fino al: 31/12/2026
press Consolida
see Elimina prima i documenti
picture consolidation-refused
close
choose Vendite > Elenco dei documenti
pick Documenti: Tutti
pick Quali: Tutti
pick Elimina i DdT confermati da non fatturare: Sì
press Stampa
press Stampa ed elimina
press Avvia
see Documenti eliminati: 1.
keys Return
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Consolidamento delle giacenze
fill Fino al: 31/12/2026
picture consolidation-panel
press Consolida
press Avvia
see Movimenti consolidati: 10.
keys Return
close
choose Magazzino > Giacenze e valorizzazione
press Stampa
press Avvia
printed TAZ | 40,00 | 9,60 | 384,00
choose Archivi > Chiudi tutte le finestre

choose Archivi > Cambia esercizio
choose Manutenzione > Chiudi l'esercizio precedente…
press Procedi
press Avvia
see L'esercizio precedente è chiuso
keys Return

# The new year begins with what the old one left
choose Magazzino > Giacenze e valorizzazione
press Stampa
press Avvia
printed MAC | 4,00 | 84,00 | 336,00
printed TAZ | 40,00 | 9,60 | 384,00
printed ZUC | 50,00 | 14,80 | 740,00
close
close
choose Magazzino > Verifica delle giacenze
press Verifica
press Avvia
printed Nessuna differenza: le giacenze corrispondono ai movimenti.
quit
