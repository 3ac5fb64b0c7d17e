# Customers and suppliers came with their old codes, 0001. Their open items and bills come from a spreadsheet that has taken the zeros off.
steps bring
    file ~/#
    press Importa
    press Avvia
today 01/03/2026
begin in preset
make file clienti.csv: Codice|Ragione sociale;0001|Autofficina Cocco;0008|Gommista Zanella;0012|Ricambi Dal Prà
make file fornitori.csv: Codice|Ragione sociale;0001|Freni Nord
choose Manutenzione > Importa…
pick Archivio: Clienti e fornitori
do bring: clienti.csv
keys Escape
do bring: fornitori.csv
keys Escape
pick Archivio: Partite
make file partite clienti.csv: Codice cliente|Ragione sociale|Tipo|Numero|Data|Totale|Scadenza;1|Autofficina Cocco|FT|141|07/01/2026|122,00|28/02/2026;8|Gommista Zanella|FT|142|07/01/2026|122,00|28/02/2026
do bring: partite clienti.csv
see importate: 2, Errori: 0
keys Return
make file partite fornitori.csv: Codice fornitore|Ragione sociale|Numero|Data|Totale|Scadenza;1|Freni Nord|77|07/01/2026|61,00|28/02/2026
do bring: partite fornitori.csv
see importate: 1, Errori: 0
keys Return

# Beside another name the number is somebody else's.
make file altre partite clienti.csv: Codice cliente|Ragione sociale|Numero|Data|Totale|Scadenza;12|Officina Belluno|143|07/01/2026|10,00|28/02/2026
do bring: altre partite clienti.csv
see importate: 0, Errori: 1
keys Return
pick Archivio: Effetti
make file effetti.csv: Cliente|Importo|Scadenza|Fattura;8|50,00|31/03/2026|142
do bring: effetti.csv
see importate: 1, Errori: 0
keys Return

# Among accounts 12 may be the other program's cash.
make file apertura.txt: TYPE|MODT|MOCA;TYPE|RNDA|RNAV|RNID|RNIA;1|01/01/2026|APE;2|12|90.01.001|1000,00|1000,00
pick Archivio: Prima nota
do bring: apertura.txt
see importate: 0, Errori: 1
keys Return
close
choose Contabilità > Partite
see Autofficina Cocco
see Gommista Zanella
see Freni Nord
quit
