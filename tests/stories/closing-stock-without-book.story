# The closing stock is printed before the inventory book has the year. It says what has to be done first.
today 31/12/2026
begin in moved
choose Magazzino > Elaborazioni > Rimanenze finali
press Stampa
press Avvia
see Prima scegli Magazzino > Elaborazioni > Aggiornamento del libro inventario
picture closing-stock-without-book
keys Return
not see Nessun dato
