# Who deletes the load that has brought last year's stock reads what goes with it, and how to have it again: the shelves were empty, and the inventory was closed.
today 15/01/2027
begin in counter
steps closing
    choose Magazzino > Rimanenze finali
    pick Valutazione: Ultimo costo
    pick Chiudi l'inventario e riporta le rimanenze: Sì
    press Stampa
    press Avvia
    press Chiudi l'inventario
    see Movimenti di riporto: 1
    keys Return
    choose Archivi > Chiudi tutte le finestre
choose Manutenzione > Apri un nuovo esercizio…
press Procedi
press Avvia
keys Return
choose Archivi > Cambia esercizio
choose Magazzino > Aggiornamento del libro inventario
pick Stampa: Stampa e registra
press Stampa
press Avvia
keys Return
choose Archivi > Chiudi tutte le finestre
do closing

choose Archivi > Cambia esercizio
choose Magazzino > Movimenti di magazzino
keys End
press Elimina
see riporta le rimanenze dell'esercizio precedente
press Elimina
choose Archivi > Chiudi tutte le finestre
choose Manutenzione > Stato degli archivi
pick Pagina: Inventario
press Modifica
fill Ultimo anno: 2025
press Salva
press Salva
choose Archivi > Chiudi tutte le finestre
choose Archivi > Cambia esercizio
do closing
choose Archivi > Cambia esercizio
choose Magazzino > Articoli
row 2: MAC 6
row 4: TAZ 70
row 5: ZUC 70
