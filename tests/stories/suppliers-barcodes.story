# A supplier's price list has no codes of ours. Its barcodes tell which articles they are, which keep our descriptions.
steps take in
    choose Manutenzione > Importa…
    pick Archivio: Articoli
    file ~/#.txt
    press Importa
    press Avvia
steps take in from supplier
    choose Manutenzione > Importa…
    pick Archivio: Articoli
    file ~/#.txt
    press Importa
    press Continua
    press Avvia
today 12/01/2026
begin in counter
make file articoli.txt: Codice|Descrizione|Codice a barre|Prezzo acquisto;A1|Detergente|8001234001001|7;A2|Tovaglioli||4;A3|Piatti|0012345678905|3
do take in: articoli
see importate: 3, Errori: 0
keys Return
close
make file listino.txt: EAN|Descrizione|Prezzo acquisto;8001234001001|DETERGENTE PIATTI TANICA|8,10;8001234001018|CREMA MANI|2,10;12345678905|PIATTI|3,50
do take in from supplier: listino
see importate: 2, Errori: 1
picture suppliers-barcodes
keys Return
written *listino.err: codice a barre o dal codice alternativo
close
choose Magazzino > Articoli
open A1 Detergente
press Acquisto
field Prezzo di acquisto: 8,10

# A spreadsheet has taken the zeros from one of them. An article whose barcode nobody has typed is found by its alternative code, and gets the barcode.
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Articoli
open A3 Piatti
field Codice a barre: 0012345678905
press Acquisto
field Prezzo di acquisto: 3,50
choose Archivi > Chiudi tutte le finestre
make file articoli.txt: Codice|Codice alternativo;A2|TV9;A3|PT3
do take in: articoli
see importate: 2, Errori: 0
keys Return
close
make file listino.txt: EAN|Codice alternativo|Prezzo acquisto;8001234001025|TV9|5;8001234001032|PT3|9
do take in from supplier: listino
see importate: 1, Errori: 1
keys Return
close
choose Magazzino > Articoli
open A2 Tovaglioli
field Codice a barre: 8001234001025
press Acquisto
field Prezzo di acquisto: 5,00
