# A supplier's price list has no codes of ours. Its barcodes tell which articles they are, which keep our descriptions.
steps take in
    choose Manutenzione > Importa…
    pick Archivio: Articoli
    file ~/#.txt
    press Importa
    press Avvia
today 12/01/2026
begin in counter
make file articoli.txt: Codice|Descrizione|Codice a barre|Prezzo acquisto;A1|Detergente|8001234001001|7;A2|Tovaglioli||4
do take in: articoli
see importate: 2, Errori: 0
keys Return
close
make file listino.txt: EAN|Descrizione|Prezzo acquisto;8001234001001|DETERGENTE PIATTI TANICA|8,10;8001234001018|CREMA MANI|2,10
do take in: listino
see importate: 1, Errori: 1
picture suppliers-barcodes
keys Return
written *listino.err: codice a barre o dal codice alternativo
close
choose Magazzino > Articoli
open A1 Detergente
press Acquisto
field Prezzo di acquisto: 8,10
