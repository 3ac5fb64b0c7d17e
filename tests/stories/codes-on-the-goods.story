# New prices for customers, and a count of the shelves, have the codes that stand on the goods: their maker's, or barcodes.
today 10/01/2026
begin in emilia
choose Vendite > Listini
keys Ctrl+N
fill Numero: 1
fill Descrizione: Ottici
keys Ctrl+S
choose Archivi > Chiudi tutte le finestre
steps bring
    choose Manutenzione > Importa…
    pick Archivio: #
steps take
    file ~/#.txt
    press Importa
    press Avvia
make file articoli.txt: Codice|Descrizione|Unità di misura|IVA|Fornitore|Suo codice|Prezzo|Codice a barre;RB 2140/901.50|Montatura 2140|PZ|22|F00004|0RB 2140|117,10|8009876000024;RB 2141/901.50|Montatura 2141|PZ|22|F00004|0RB 2141|118,00|8009876000031;ZX1|Astuccio|PZ|22|F00005|1045|3,00|
do bring: Articoli
do take: articoli
see importate: 3, Errori: 0
keys Return
close
do bring: Prezzi dei listini
make file di marca.txt: Listino|Suo codice|Prezzo;1|0RB2140|99,00;1|0RB 2141|98,00
do take: di marca
see importate: 2, Errori: 0
keys Return
make file a barre.txt: Listino|EAN|Prezzo;1|8009876000024|97,00
do take: a barre
see importate: 1, Errori: 0
keys Return

# 1045 is a code of ours that somebody has mistyped, and no case of another maker. Beside our codes the barcodes say nothing new.
make file nostri.txt: Listino|EAN|Articolo|Prezzo;1||RB 2140/901.50|96,00;1||1045|95,00
do take: nostri
see importate: 1, Errori: 1
keys Return
make file scaffale.txt: Codice|Articolo|Quantità|Costo;0RB2140|Montatura 2140|5|58,55;0RB2141|Montatura 2141|3|59,00
do bring: Movimenti di magazzino
do take: scaffale
see Errori: 0
keys Return
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Articoli
open RB 2140/901.50
field Giacenza: 5
press Listino…
press Scegli
press Vendita
field Prezzo di listino: 96,00
keys Escape
open RB 2141/901.50
field Giacenza: 3
press Vendita
field Prezzo di listino: 98,00
