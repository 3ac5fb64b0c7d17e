# A firm's former program had accents in its codes: what customers owe and what lies in stock find their cards, and come in once.
steps bring
    pick Archivio: #
    press Importa
    press Avvia

today 12/01/2026
begin in preset
choose Vendite > Listini
keys Ctrl+N
fill Numero: 1
fill Descrizione: Bar
keys Ctrl+S
choose Archivi > Chiudi tutte le finestre
make file clienti.csv: Codice|Ragione sociale|Pagamento;CAFFÈ|Bar Centrale|BB30;niccolò|Osteria Ponte|BB30
make file partite.csv: Cliente/fornitore|Causale|Documento n.|Data documento|Imponibile|IVA;CAFFÈ|FV|88|30/11/2025|100|22;niccolò|FV|89|30/11/2025|50|11
make file articoli.csv: Codice|Descrizione|Unità di misura|IVA;TÈ|Tè verde|PZ|10
make file giacenze.csv: Articolo|Quantità|Valore unitario;tè|5|2
choose Manutenzione > Importa…
file ~/clienti.csv
do bring: Clienti e fornitori
see importate: 2, Errori: 0
keys Return
file ~/partite.csv
do bring: Partite
see importate: 2, Errori: 0
keys Return
file ~/partite.csv
do bring: Partite
see Già uguali al file: 2
keys Return
file ~/articoli.csv
do bring: Articoli
see importate: 1, Errori: 0
keys Return
file ~/giacenze.csv
do bring: Movimenti di magazzino
see Articoli con la loro giacenza iniziale: 1
keys Return
make file prezzi.txt: Listino|Articolo|Prezzo;1|tè|9,00
file ~/prezzi.txt
do bring: Prezzi dei listini
see importate: 1, Errori: 0
keys Return
make file aggiornati.csv: Codice|Descrizione;tè|Tè verde sfuso
file ~/aggiornati.csv
do bring: Articoli
see cambiate: 1
keys Return
close
choose Magazzino > Articoli
row 1: TÈ Tè verde PZ 10 5
