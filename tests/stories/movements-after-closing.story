# Who moved in with his stock and has carried it over to the new year can't have the old movements any more: it would double.
steps out
    choose Manutenzione > Esporta…
    pick Archivio: #
    press Esporta
    press Avvia
    keys Return
    close
steps bring
    choose Manutenzione > Importa…
    pick Archivio: #
    press Importa
    press Avvia

today 31/03/2026
begin in counter
file ~/articoli.txt
do out: Articoli
file ~/movimenti.txt
do out: Movimenti di magazzino

at anna
begin in preset
file ~/../articoli.txt
do bring: Articoli
press Importa tutto
keys Return
close
quit
today 15/01/2027
start again PRESET
choose Manutenzione > Apri un nuovo esercizio…
press Procedi
press Avvia
see Il nuovo esercizio è aperto
keys Return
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
press Stampa
press Avvia
press Chiudi l'inventario
see Movimenti di riporto: 1
keys Return
choose Archivi > Chiudi tutte le finestre
choose Archivi > Cambia esercizio
file ~/../movimenti.txt
do bring: Movimenti di magazzino
see Schede importate: 0, Errori: 1
keys Return
close
choose Magazzino > Articoli
row 1: MAC Macinacaffè PZ 190,00 22 6
row 3: TAZ Tazzine CF 22,50 22 70
at server
written *movimenti.err: L'inventario di questo esercizio è già chiuso
