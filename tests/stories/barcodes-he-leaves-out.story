# A maker's new list lacks some barcodes. Ours stay, as the till reads them.
steps take in
    choose Manutenzione > Importa…
    pick Archivio: Articoli
    file ~/#.csv
    press Importa
today 02/02/2026
begin in emilia
make file listino ingrosso padano 2025.csv: Codice|EAN|Descrizione|Listino|Sconto;R1|8001234500011|Rubinetto|50|45;R2|8001000000009|Miscelatore|80|45
do take in: listino ingrosso padano 2025
field Fornitore: F00004
press Continua
press Avvia
see Schede nuove: 2, cambiate: 0
keys Return
make file listino ingrosso padano 2026.csv: Codice|EAN|Descrizione|Listino|Sconto;R1||Rubinetto|52|45;R2|8001000000009|Miscelatore|85|45
do take in: listino ingrosso padano 2026
field Fornitore: F00004
press Continua
press Avvia
see Schede nuove: 0, cambiate: 2
keys Return
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Articoli
open R1
field Prezzo: 52,00
field Codice a barre: 8001234500011
