# Stock cards were made definitive in January: last year's stock is carried over behind them, and was there before.
today 31/12/2026
begin in moved
quit
today 15/01/2027
start again MOVED
choose Manutenzione > Apri un nuovo esercizio…
press Procedi
press Avvia
keys Return
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: DT
fill Data: 10/01/2027
fill Cliente: C00002
fill Causale: OMAG
fill-cell 1 Articolo: ZUC
fill-cell 1 Quantità: 10
keys F9 Return Return Escape
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Schede degli articoli
pick Tipo di stampa: Definitiva
press Stampa
keys Shift+Ctrl+Return
press OK
see I movimenti fino al 10/01/2027
see Si chiudono anche i movimenti dell'esercizio precedente
press Rendi definitiva
choose Archivi > Chiudi tutte le finestre
# the open inventory is last year's, also for who looks at it from here
choose Magazzino > Rimanenze finali
field Anno: 2026
field Data del riporto: 10/01/2027
choose Archivi > Chiudi tutte le finestre

choose Archivi > Cambia esercizio
choose Magazzino > Aggiornamento del libro inventario
pick Stampa: Stampa e registra
press Stampa
press Avvia
keys Return
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Rimanenze finali
pick Valutazione: Ultimo costo
pick Chiudi l'inventario e riporta le rimanenze: Sì
field Data del riporto: 10/01/2027
press Stampa
press Avvia
press Chiudi l'inventario
see Movimenti di riporto: 1
keys Return
choose Archivi > Chiudi tutte le finestre

choose Archivi > Cambia esercizio
choose Magazzino > Verifica delle giacenze
press Verifica
press Avvia
printed Nessuna differenza: le giacenze corrispondono ai movimenti.
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Giacenze e valorizzazione
fill Giacenze al: 05/01/2027
press Stampa
press Avvia
printed ZUC | 60,00 | 14,80 | 888,00
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Schede degli articoli
press Stampa
press Avvia
printed Omaggio | 10,00 | 50,00
