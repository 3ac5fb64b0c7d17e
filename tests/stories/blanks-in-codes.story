# Our own new prices, lists and counts went through a web page or a spreadsheet: its blanks are those that we type.
today 10/01/2026
begin in emilia
choose Vendite > Listini
keys Ctrl+N
fill Numero: 1
fill Descrizione: Ottici
keys Ctrl+S
choose Archivi > Chiudi tutte le finestre
steps take in
    choose Manutenzione > Importa…
    pick Archivio: Articoli
    file ~/#.txt
    press Importa
    press Avvia
make file articoli.txt: Codice|Descrizione|Unità di misura|IVA|Fornitore|Suo codice|Prezzo;RB 2140/901.50|Montatura 2140|PZ|22|F00004|0RB 2140|117,10;RB 2141/901.50|Montatura 2141|PZ|22|F00004|0RB 2141|118,00
do take in: articoli
see importate: 2, Errori: 0
keys Return
close
make file prezzi 2026.txt: Codice|Descrizione|Prezzo;RB 2140/901.50|Montatura 2140|121,00;RB  2141/901.50|Montatura 2141|122,00
do take in: prezzi 2026
see importate: 2, Errori: 0, Warning: 0
keys Return
close
make file listino.txt: Listino|Articolo|Prezzo;1|RB 2140/901.50|99,00
choose Manutenzione > Importa…
pick Archivio: Prezzi dei listini
file ~/listino.txt
press Importa
press Avvia
see importate: 1, Errori: 0
keys Return
close
make file nuovi.txt: Codice|Descrizione|Unità di misura|IVA|Prezzo di vendita;RB 2150/901.50|Montatura 2150|PZ|22|130,00
do take in: nuovi
see importate: 1, Errori: 0
keys Return
close
# A blank is missing, and one is too much. Another name tells of another article, perhaps.
make file senza spazi.txt: Codice|Descrizione|Prezzo;RB2140/901.50|Montatura 2140|121,00;RB 2150 / 901.50||130,00;RB2141/901.50|Astuccio|3,00
do take in: senza spazi
see Questo codice non c'è, ma c'è con altri spazi
see Già uguali al file: 2
keys Return
close
# His codes, too.
make file Listino Luxor.txt: Codice|Descrizione|Prezzo;0RB2140|MONTATURA|60,00;0RB 2141|MONTATURA|61,00
choose Manutenzione > Importa…
pick Archivio: Articoli
file ~/Listino Luxor.txt
press Importa
press Continua
press Avvia
see importate: 2, Errori: 0
keys Return
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: RB 2140/901.50
cell 1 Prezzo: 121,00
fill-cell 2 Articolo: RB 2141/901.50
cell 2 Prezzo: 122,00
fill-cell 3 Articolo: RB 2150/901.50
cell 3 Prezzo: 130,00
keys Escape
