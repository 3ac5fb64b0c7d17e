# A shop's price list has its prices with VAT, a crate's among them: a private customer pays what stands there. The refused line is mended in
# the log and comes in as it would have, and the same list changes nothing when it comes again.
steps take in
    file #
    press Importa
    press Avvia
today 10/09/2026
begin in emilia
make file articoli.csv: Codice|Descrizione|UM|IVA|Prezzo ivato|Seconda unità|Che contiene;B1|Barolo|BT|22|73,20|CT|6;P1|Pane|KG|4|5,20||
make file listino.csv: Listino|Articolo|UM|Prezzo ivato;7|B1|CT|366;7|P1||4,16;7|P9||1,04
choose Vendite > Listini
keys Ctrl+N
fill Numero: 7
fill Descrizione: Privati
keys Ctrl+S Escape
close
choose Manutenzione > Importa…
pick Archivio: Articoli
do take in: ~/articoli.csv
see Schede importate: 2, Errori: 0, Warning: 0
keys Return
pick Archivio: Prezzi dei listini
do take in: ~/listino.csv
see Schede importate: 2, Errori: 1
press Chiudi
change file *listino.err: P9 => P1
do take in: ~/listino.csv
see Schede importate: 0, Errori: 1
see Già uguali al file: 2
press Chiudi
change file *listino.err: P9 => P1
do take in: *listino.err
see Schede importate: 1, Errori: 0
keys Return
close
# Beside the price without it such a column needs no question.
choose Manutenzione > Importa…
pick Archivio: Prezzi dei listini
make file due.csv: Listino|Articolo|Prezzo|Prezzo ivato;7|B1|50|61
do take in: ~/due.csv
see Già uguali al file: 1
keys Return
close
choose Archivi > Clienti e fornitori
open Hotel Gabbiano
press Modifica
press Condizioni
fill Listino: 7
keys Ctrl+S Escape
close
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Cliente: C00002
to-cell 1 Articolo
type B1
keys Return
type 1
keys Return
type P1
keys Return
type 1
keys Return
cell 2 Prezzo: 1,00
field Totale: 62,04
