# Publishers and booksellers call columns otherwise, and print ISBNs with hyphens. Our articles have these without, as codes or as barcodes.
steps take in
    choose Manutenzione > Importa…
    pick Archivio: Articoli
    file ~/#.csv
    press Importa
steps article
    choose Archivi > Chiudi tutte le finestre
    choose Magazzino > Articoli
    open #
today 07/01/2027
begin in preset
make file articoli.csv: Codice|ISBN|Titolo|Suo sconto|Costo|Prezzo di copertina|IVA;978-88-01-00001-6||Storia d'Italia|30|7,00|10,00|4;9788801000023||Scienze|30|7,00|10,00|4;LAT|978-88-01-00005-4|Latino|30|7,00|10,40|4
do take in: articoli
press Avvia
see Schede nuove: 3
see Errori: 0
keys Return
do article: 9788801000016
field Descrizione: Storia d'Italia
field Prezzo con IVA: 10,00
do article: LAT
field Codice a barre: 9788801000054
field Prezzo: 10,00
press Acquisto
field Suo sconto: 30

# His cover prices are what he takes his discount off.
make file Catalogo.csv: Codice ISBN|Titolo|Prezzo di copertina|Sconto;978-88-01-00001-6|STORIA|20,00|30;978-88-01-00002-3|SCIENZE|30,00|30;978-88-01-00005-4|LATINO|40,00|30
do take in: Catalogo
see Se questo elenco è di un fornitore
press Continua
press Avvia
see Schede nuove: 0, cambiate: 3
keys Return
do article: 9788801000023
field Descrizione: Scienze
field Sconto:
press Acquisto
field Prezzo di catalogo: 30,00
field Prezzo di acquisto: 21,00
do article: LAT
press Acquisto
field Prezzo di acquisto: 28,00

# Our own new prices, and the copies on the shelves.
make file prezzi.csv: Codice|Titolo|Prezzo;978-88-01-00001-6|Storia d'Italia|15,00;978-88-01-00002-3|Scienze|16,00
do take in: prezzi
press Avvia
see Schede nuove: 0, cambiate: 2
keys Return
do article: 9788801000016
field Prezzo: 15,00
choose Archivi > Chiudi tutte le finestre
make file giacenze.csv: ISBN|Titolo|Copie|Costo;978-88-01-00001-6|Storia d'Italia|12|7,00;978-88-01-00005-4|Latino|5|7,00
choose Manutenzione > Importa…
pick Archivio: Movimenti di magazzino
file ~/giacenze.csv
press Importa
press Avvia
see Articoli con la loro giacenza iniziale: 2
keys Return
do article: LAT
press Progressivi
field Iniziale: 5
