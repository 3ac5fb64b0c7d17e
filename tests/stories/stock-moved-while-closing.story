# Last year's inventory is about to be closed when a colleague still types a delivery of December: the question comes again, and names the article that isn't in the book so.
today 15/01/2027
steps show
    choose Archivi > Chiudi tutte le finestre
    choose #
begin in counter
choose Manutenzione > Apri un nuovo esercizio…
press Procedi
press Avvia
keys Return
open the network
at anna
start --client
press È la stessa
choose Archivi > Cambia esercizio
choose Magazzino > Movimenti di magazzino
keys Ctrl+N
fill Data: 31/12/2026
fill Causale: ACQ
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 10
fill-cell 1 Valore unitario: 9
at server
choose Archivi > Cambia esercizio
choose Magazzino > Aggiornamento del libro inventario
pick Stampa: Stampa e registra
press Stampa
press Avvia
keys Return
do show: Magazzino > Rimanenze finali
pick Valutazione: Ultimo costo
pick Chiudi l'inventario e riporta le rimanenze: Sì
press Stampa
press Avvia
not see TAZ
at anna
keys Ctrl+S
see Salvato
at server
press Chiudi l'inventario
see non sono quelli del libro inventario per gli articoli: TAZ
press Annulla
