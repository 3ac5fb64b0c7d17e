# A publisher's catalogue has ISBNs, which are our codes, the cover price and the discount that he gives us. That isn't the one that we give.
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
make file fornitori.csv: Codice|Ragione sociale;F00041|Quaderni Veneto S.r.l.
choose Manutenzione > Importa…
pick Archivio: Clienti e fornitori
file ~/fornitori.csv
press Importa
press Avvia
keys Return

# Our own first list isn't asked about, nor is it when it comes again with the discounts that we give.
make file articoli.csv: Codice|Descrizione|Costo|Prezzo|Sconto;9788801000016|Storia d'Italia|7,25|10,35|5;9788801000023|Scienze|8,26|11,80|;9788801000030|Fisica|9,28|13,25|
do take in: articoli
press Avvia
see Schede nuove: 3
keys Return
make file nuovi prezzi.csv: Codice|Descrizione|Prezzo|Sconto;9788801000016|Storia d'Italia|10,40|5,0;9788801000023|Scienze|11,90|;9788801000030|Fisica|13,30|
do take in: nuovi prezzi
press Avvia
see Schede nuove: 0, cambiate: 3
keys Return

make file Catalogo Mondoscuola 2027.csv: Codice|Descrizione|Prezzo|Sconto;9788801000016|STORIA D'ITALIA|10,90|30;9788801000023|SCIENZE|12,40|30;9788801000030|FISICA|13,90|30;9788801000047|CHIMICA|14,00|30
do take in: Catalogo Mondoscuola 2027
see Se questo elenco è di un fornitore
field Aggiungi gli articoli nuovi: No
press Continua
press Avvia
see Schede nuove: 0, cambiate: 3
press Chiudi
do article: 9788801000023
field Descrizione: Scienze
field Sconto:
field Prezzo: 11,90
press Acquisto
field Prezzo di catalogo: 12,40
field Prezzo di acquisto: 8,68

# Our own prices come again with our discount: nobody is asked, though the books now have his codes, too.
make file nuovi prezzi.csv: Codice|Descrizione|Prezzo|Sconto;9788801000016|Storia d'Italia|10,90|5;9788801000023|Scienze|12,40|;9788801000030|Fisica|13,90|
do take in: nuovi prezzi
press Avvia
see Schede nuove: 0, cambiate: 3
keys Return

# Most of his books are new here. Those that we have are found all the same, and our price follows his as before.
make file Novità Mondoscuola.csv: Codice|Descrizione|Prezzo|Sconto;9788801000030|FISICA|14,90|30;9788801000054|LATINO|12,40|30;9788801000061|GRECO|13,90|30
do take in: Novità Mondoscuola
pick Aggiungi gli articoli nuovi: Sì
press Continua
press Avvia
see Schede nuove: 2, cambiate: 1
keys Return
do article: 9788801000030
field Prezzo: 14,90
press Acquisto
field Prezzo di acquisto: 10,43

# Who calls exercise books as their maker does is asked about a list with his name, unless the prices are near our own.
make file quaderni.csv: Codice|Descrizione|Fornitore|Costo|Prezzo;QV05|Quaderno 5 mm|F00041|0,50|1,00;QV10|Quaderno 10 mm|F00041|0,60|1,20;QV15|Quaderno righe|F00041|0,70|1,40
do take in: quaderni
press Avvia
see Schede nuove: 3
keys Return
make file listino quaderni veneto 2026.csv: Codice|Descrizione|Prezzo;QV05|Quaderno 5 mm|0,55;QV10|Quaderno 10 mm|0,66;QV15|Quaderno righe|0,77
do take in: listino quaderni veneto 2026
field Fornitore: F00041
press Continua
press Avvia
see Schede nuove: 0, cambiate: 3
keys Return
do article: QV05
field Prezzo: 1,00
press Acquisto
field Prezzo di acquisto: 0,55
make file nostri quaderni veneto.csv: Codice|Descrizione|Prezzo;QV05|Quaderno 5 mm|1,10;QV10|Quaderno 10 mm|1,30;QV15|Quaderno righe|1,50
do take in: nostri quaderni veneto
press Avvia
see Schede nuove: 0, cambiate: 3
keys Return
do article: QV05
field Prezzo: 1,10

# Many a file's name has other signs for blanks. Of these goods Norvo doesn't know yet who sells them.
make file album.csv: Codice|Descrizione|Prezzo di vendita;AL01|Album liscio|3,00;AL02|Album ruvido|4,00
do take in: album
press Avvia
see Schede nuove: 2
keys Return
make file Listino_Quaderni-Veneto_2027.csv: Codice|Descrizione|Prezzo;AL01|Album liscio|1,40;AL02|Album ruvido|1,90
do take in: Listino_Quaderni-Veneto_2027
field Fornitore: F00041
press Continua
press Avvia
see Schede nuove: 0, cambiate: 2
keys Return
do article: AL01
field Prezzo: 3,00
press Acquisto
field Prezzo di acquisto: 1,40
