# A maker fills his cartons with six buckets in place of four, as his new list says. What the article holds stays, for somebody has typed it, and the import says so.
steps take in
    choose Manutenzione > Importa…
    pick Archivio: Articoli
    file ~/#.csv
    press Importa
today 12/01/2026
begin in preset
make file fornitori.csv: Codice|Ragione sociale;F00041|Frutta Più S.r.l.
choose Manutenzione > Importa…
pick Archivio: Clienti e fornitori
file ~/fornitori.csv
press Importa
press Avvia
keys Return
make file articoli.csv: Codice|Descrizione|UM|Seconda unità|Che contiene|Fornitore|Suo codice|Costo|Prezzo;PA1|Pasta nocciola|SE|CT|4|F00041|00001|25,00|40,00;PA2|Pasta fragola|SE|CT|4|F00041|00002|20,00|32,00
do take in: articoli
press Avvia
see Schede nuove: 2
keys Return
make file listino frutta più 2026.csv: Cod.|Articolo|Pezzi per confezione|Prezzo;00001|PASTA NOCCIOLA|6|26,00;00002|PASTA FRAGOLA|6|21,00
do take in: listino frutta più 2026
press Continua
press Avvia
see Warning: 2
keys Return
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Articoli
open PA1
field Che contiene: 4
