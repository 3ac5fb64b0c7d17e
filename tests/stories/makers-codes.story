# Many makers know only their own codes. Where these stand in "Suo codice" of our articles, his new list brings his new prices.
today 10/01/2026
begin in emilia
steps take in
    choose Manutenzione > Importa…
    pick Archivio: Articoli
    file ~/#.txt
    press Importa
steps open page
    choose Archivi > Chiudi tutte le finestre
    choose Magazzino > Articoli
    open #
make file articoli.txt: Codice|Descrizione|Unità di misura|IVA|Fornitore|Suo codice|Prezzo acquisto|Prezzo;RB 2140/901.50|Montatura 2140|PZ|22|F00004|0RB21409050|58,55|117,10;RB 2141/901.50|Montatura 2141|PZ|22|F00004|00214190|59,00|118,00;ZX1|Astuccio|PZ|22|F00005|0RB21409050|1,00|3,00
do take in: articoli
press Avvia
see importate: 3, Errori: 0
keys Return
close

# He is proposed. Another one has the same code for something else, a spreadsheet has taken zeros off, and one frame is new.
make file Listino Luxor 2026.txt: Cod. art.|Descrizione|Prezzo;0RB21409050|MONTATURA 2140|61,48;214190|MONTATURA 2141|62,00;0RB99999950|NUOVA|70,00
do take in: Listino Luxor 2026
see Se questo elenco è di un fornitore
field Fornitore: F00004
picture makers-codes-question
press Continua
press Avvia
see importate: 2, Errori: 1
picture makers-codes-end
keys Return
do open page: RB 2140/901.50
field Descrizione: Montatura 2140
field Prezzo: 117,10
press Acquisto
field Prezzo di acquisto: 61,48
do open page: RB 2141/901.50
press Acquisto
field Prezzo di acquisto: 62,00
field Suo codice: 00214190
do open page: ZX1
press Acquisto
field Prezzo di acquisto: 1,00
choose Archivi > Chiudi tutte le finestre

# With barcodes that we don't have yet, and with his own title for his codes. Its only one is another supplier's, too.
make file Listino Luxor bis.txt: Suo codice|EAN|Descrizione|Prezzo acquisto;0RB21409050|8009876000024|MONTATURA 2140|63,00
do take in: Listino Luxor bis
fill Fornitore: F00004
press Continua
press Avvia
see importate: 1, Errori: 0
keys Return
do open page: RB 2140/901.50
field Codice a barre: 8009876000024
press Acquisto
field Prezzo di acquisto: 63,00
