# Shoes by model and size: 210,40. A spreadsheet makes 210,4 of that, which is still the same shoe.
steps take in
    choose Manutenzione > Importa…
    pick Archivio: Articoli
    file ~/#.csv
    press Importa
    press Avvia
today 12/01/2026
begin in preset
make file articoli.csv: Codice|Descrizione|UM|Prezzo;210,39|Scarpa 39|PA|50;210,40|Scarpa 40|PA|50
do take in: articoli
see Schede nuove: 2, cambiate: 0
keys Return
make file nuovi prezzi.csv: Codice|Descrizione|Prezzo;210,39|Scarpa 39|55;210,4|Scarpa 40|55
do take in: nuovi prezzi
see Schede nuove: 0, cambiate: 2
keys Return
make file conta.csv: Articolo|Quantità|Valore unitario;210,4|6|20
choose Manutenzione > Importa…
pick Archivio: Movimenti di magazzino
file ~/conta.csv
press Importa
press Avvia
see Errori: 0
keys Return
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Articoli
rows 2
open Scarpa 40
field Prezzo: 55,00
field Giacenza: 6
