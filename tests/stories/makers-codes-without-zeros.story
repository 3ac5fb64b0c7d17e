# A spreadsheet has taken the zeros off a maker's codes, and with them another maker has such codes, too. Norvo proposes
# neither; whoever names none brings no known article in as a new one.
today 07/09/2026
steps take in
    choose Manutenzione > Importa…
    pick Archivio: Articoli
    file ~/#.csv
    press Importa
begin in counter
make file articoli.csv: Codice|Descrizione|UM|Fornitore|Suo codice|Prezzo acquisto|Prezzo;FIT1|Fitofarmaco 1|PZ|F00004|000007|10,55|15;FIT2|Fitofarmaco 2|PZ|F00004|000014|13|19;CON1|Concime 1|SA|F00005|00007|12|17;CON2|Concime 2|SA|F00005|00014|14|20
do take in: articoli
press Avvia
see importate: 4, Errori: 0
keys Return
close
make file listino.csv: Codice|Descrizione|Prezzo;7|FITOFARMACO 1|11,00;14|FITOFARMACO 2|13,40;999|NUOVO|8,00
do take in: listino
see Se questo elenco è di un fornitore
picture makers-zeros
not see F00005
press Continua
press Avvia
see Errori: 3
written *listino.err: non è sicuro di quale fornitore sia il listino
keys Return
close
do take in: listino
fill Fornitore: F00004
press Continua
press Avvia
see importate: 2
keys Return
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Articoli
open FIT2
press Acquisto
field Prezzo di acquisto: 13,40
