# In January somebody wants to know what was on the shelves in March. That is in the other year: here, December's closing stock stood below that date,
# and once it was carried over, there was nothing at all.
steps stock at
    fill Giacenze al: #
    press Stampa
steps refused at
    do stock at: #
    see La data viene prima dell'esercizio in cui lavori
    close
today 31/12/2026
begin in moved
quit
today 15/01/2027
start again MOVED
choose Manutenzione > Apri un nuovo esercizio…
press Procedi
press Avvia
keys Return
choose Magazzino > Situazione di magazzini e depositi
do refused at: 11/03/2026
choose Magazzino > Giacenze e valorizzazione
do refused at: 11/03/2026
choose Magazzino > Giacenze e valorizzazione
do stock at: 31/12/2026
press Avvia
printed TAZ | 43,00
choose Archivi > Chiudi tutte le finestre

choose Archivi > Cambia esercizio
choose Magazzino > Giacenze e valorizzazione
do stock at: 11/03/2026
press Avvia
printed TAZ | 70,00
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Aggiornamento del libro inventario
pick Stampa: Stampa e registra
press Stampa
press Avvia
keys Return
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Rimanenze finali
pick Valutazione: Ultimo costo
pick Chiudi l'inventario e riporta le rimanenze: Sì
press Stampa
press Avvia
press Chiudi l'inventario
keys Return
choose Archivi > Chiudi tutte le finestre
choose Archivi > Cambia esercizio
choose Magazzino > Giacenze e valorizzazione
do refused at: 31/12/2026
