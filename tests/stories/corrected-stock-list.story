# 60 bottles stood beside the wrong article of a stock list. Its code is corrected there, and the list comes again.
steps bring
    choose Manutenzione > Importa…
    pick Archivio: #
    press Importa
    press Avvia

today 12/01/2026
begin in preset
make file articoli.csv: Codice,Descrizione,Prezzo;ROSSO,Sangiovese,10;BIANCO,Trebbiano,8;ROSE,Rosato,9
file ~/articoli.csv
do bring: Articoli
keys Return
close
make file giacenze.csv: Articolo,Quantità,Valore unitario;ROSSO,60,5;ROSE,12,4
file ~/giacenze.csv
do bring: Movimenti di magazzino
see Articoli con la loro giacenza iniziale: 2
keys Return
close
change file giacenze.csv: ROSSO => BIANCO
file ~/giacenze.csv
do bring: Movimenti di magazzino
picture corrected-stock-list
keys Alt+E
see Righe di prima eliminate, perché corrette nel file: 1.
see Già uguali al file: 1.
keys Return
close
choose Magazzino > Articoli
open ROSSO
field Giacenza: 0
keys Escape
open BIANCO
field Giacenza: 60
