# A firm moves in while some of its goods are lent. Its old program has counted customers and suppliers from 1 each, and its list names the customers by these numbers.
steps take in
    choose Manutenzione > Importa…
    pick Archivio: #
    file ~/#.csv
    press Importa
steps shut
    keys Return
    choose Archivi > Chiudi tutte le finestre
today 02/01/2026
begin in counter
make file Clienti e fornitori.csv: Tipo|Codice|Ragione sociale|Indirizzo|Località;C|52|Gelateria Zanella|Via Po 3|Adria;C|53|Bar Lido|Via Adige 1|Chioggia;F|52|Mixer Italia|Via Reno 9|Bologna;F|53|Lattea|Via Savio 2|Cesena
do take in: Clienti e fornitori
press Avvia
see importate: 4
do shut
make file Movimenti di magazzino.csv: Cliente|Ragione sociale|Articolo|Quantità|Costo;52|Gelateria Zanella|MAC|1|1090;53|Bar Lido|MAC|2|1090
do take in: Movimenti di magazzino
press Continua
press Avvia
see importate: 2, Errori: 0
do shut
choose Magazzino > Situazione di magazzini e depositi
pick Situazione: Per deposito
fill Presso: Zanella
press Stampa
press Avvia
printed 05 Merce presso terzi | 1,00
