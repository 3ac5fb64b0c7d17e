# Who is paid in francs sends his list in francs. He asks the same on the next order.
today 10/01/2026
begin in emilia
choose Contabilità > Tabelle > Valute
open Franco
press Modifica
fill Cambio in euro: 0,94
keys Ctrl+S
keys Escape
choose Archivi > Chiudi tutte le finestre
choose Archivi > Clienti e fornitori
open F00004
press Modifica
press Condizioni
fill Valuta: CH
keys Ctrl+S
close
choose Archivi > Chiudi tutte le finestre
steps take in
    choose Manutenzione > Importa…
    pick Archivio: Articoli
    file ~/#.txt
    press Importa
make file articoli.txt: Codice|Descrizione|Unità di misura|IVA|Fornitore|Prezzo acquisto|Prezzo|Codice a barre;A1|Lente|PZ|22|F00004|45,00|117,10|8009876000024
do take in: articoli
press Avvia
see importate: 1, Errori: 0
keys Return
close
make file Preisliste.txt: EAN|Descrizione|Prezzo;8009876000024|LINSE|44,00
do take in: Preisliste
fill Fornitore: F00004
field Valuta: CH
picture makers-francs-question
press Continua
press Avvia
see importate: 1, Errori: 0, Warning: 0
keys Return
choose Archivi > Chiudi tutte le finestre
choose Ordini > Ordini a fornitori
keys Ctrl+N
fill Fornitore: F00004
fill-cell 1 Articolo: A1
cell 1 Prezzo: 44,00
keys Escape
press Abbandona
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Articoli
open A1
press Acquisto
picture makers-francs-article
field Prezzo di acquisto: 46,81

# This time in euro, whatever his card says.
choose Archivi > Chiudi tutte le finestre
make file Preise in Euro.txt: EAN|Descrizione|Prezzo;8009876000024|LINSE|47,00
do take in: Preise in Euro
fill Fornitore: F00004
fill Valuta:
press Continua
press Avvia
see importate: 1, Errori: 0, Warning: 0
keys Return
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Articoli
open A1
press Acquisto
field Prezzo di acquisto: 47,00

# Each article's usual one is he, too.
choose Archivi > Chiudi tutte le finestre
make file Preisliste 2.txt: EAN|Listino|Sconto;8009876000024|94,00|50
do take in: Preisliste 2
press Continua
press Avvia
see importate: 1, Errori: 0, Warning: 0
keys Return
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Articoli
open A1
press Acquisto
field Prezzo di catalogo: 100,00
field Prezzo di acquisto: 50,00
