# Suppliers call their prices as we call ours. A list without our codes is asked about, and his prices leave those that our customers pay.
steps take in
    choose Manutenzione > Importa…
    pick Archivio: Articoli
    file ~/#.txt
    press Importa
steps open page
    choose Archivi > Chiudi tutte le finestre
    choose Magazzino > Articoli
    open #
today 01/09/2026
begin in emilia
make file articoli.txt: Codice|Descrizione|Unità di misura|IVA|Prezzo|Prezzo acquisto|Codice a barre;CR2|Crocchette pesce 20 kg|n°|22|68,00|48,50|8009876000024;CR3|Crocchette agnello 20 kg|SC|22|70,00|50,00|8009876000031
do take in: articoli
press Avvia
see importate: 2, Errori: 0
keys Return

make file Listino Molino.txt: EAN|Descrizione|Unità di misura|Prezzo;8009876000024|PESCE 20KG|n°|51,20
do take in: Listino Molino
see Se questo elenco è di un fornitore
picture suppliers-prices-question
press Continua
press Avvia
see Schede importate: 1, Errori: 0, Warning: 0
keys Return
do open page: CR2
field Descrizione: Crocchette pesce 20 kg
field Prezzo: 68,00
press Acquisto
field Prezzo di acquisto: 51,20

# With his list price and the discount that he gives us.
make file Listino Adda.txt: EAN|Descrizione|Listino|Sconto;8009876000024|PESCE 20KG|80,00|35+5
do take in: Listino Adda
press Continua
press Avvia
see Schede importate: 1, Errori: 0, Warning: 0
keys Return
do open page: CR2
field Sconto:
field Prezzo: 68,00
press Acquisto
field Prezzo di catalogo: 80,00
field Prezzo di acquisto: 49,40

# His codes stand where ours would, and a code of his may be one of ours for something else.
make file Listino Po.txt: Codice|EAN|Descrizione|Prezzo;CR3|8009876000024|PESCE 20KG|52,00;PO77|8009876000031|AGNELLO 20KG|53,00;PO78|8009876000048|CAVALLO 20KG|30,00
do take in: Listino Po
press Continua
press Avvia
see Schede importate: 2, Errori: 1, Warning: 0
keys Return
written *Listino Po.err: Suo codice
written *Listino Po.err: Prezzo di acquisto
do open page: CR3
field Prezzo: 70,00
press Acquisto
field Prezzo di acquisto: 53,00
field Suo codice: PO77

# What he asks of us stands beside what he would have our customers pay.
make file Listino Ticino.txt: EAN|Prezzo netto|Prezzo al pubblico;8009876000024|47,30|99,00
do take in: Listino Ticino
press Continua
see Norvo non conosce queste colonne del file: Prezzo al pubblico
press Importa le altre
press Avvia
see Schede importate: 1, Errori: 0, Warning: 0
keys Return
do open page: CR2
field Prezzo: 68,00
press Acquisto
field Prezzo di acquisto: 47,30

# A shop's own new prices come in the same way.
make file nuovi prezzi.txt: EAN|Prezzo;8009876000031|72
do take in: nuovi prezzi
pick Prezzi: Nostri per i clienti
press Continua
press Avvia
see Schede importate: 1, Errori: 0, Warning: 0
keys Return
do open page: CR3
field Prezzo: 72,00

# He counts by the carton, as our second unit does. Another unit than ours is refused, and changes neither ours nor its price.
make file articoli.txt: Codice|Descrizione|Unità di misura|Seconda unità|Che contiene|IVA|Prezzo|Prezzo acquisto|Codice a barre;AQ18|Filtro acquario|PZ|CT|6|22|14,00|10,00|8009876000185;AQ19|Pompa|PZ||1|22|30,00|20,00|8009876000192
do take in: articoli
press Avvia
see importate: 2, Errori: 0
keys Return
make file Listino Acquaplast.txt: EAN|Descrizione|UM|Prezzo acquisto;8009876000185|FILTRO ACQ.|CT|63,00;8009876000192|POMPA|CF|99
do take in: Listino Acquaplast
press Continua
press Avvia
see Schede importate: 1, Errori: 1, Warning: 0
keys Return
written *Listino Acquaplast.err: da noi PZ
do open page: AQ18
field Unità di misura: PZ
field Prezzo: 14,00
press Acquisto
field Prezzo di acquisto: 10,50
make file Listino Acquaplast 2.txt: EAN|Descrizione|UM|Prezzo acquisto;8009876000192|POMPA|pezzi|21
do take in: Listino Acquaplast 2
press Continua
press Avvia
see Schede importate: 1, Errori: 0, Warning: 0
keys Return
do open page: AQ19
field Unità di misura: PZ

# Two suppliers sell the same pump. Each has his own code and price, and the second one's catalogue doesn't change what the first one asks.
steps suppliers of
    do open page: #
    press Modifica
    press Fornitori…
make file Listino Padano.txt: Codice|EAN|Descrizione|Prezzo;IP9|8009876000192|POMPA|19
do take in: Listino Padano
fill Fornitore: F00004
press Continua
press Avvia
see Schede importate: 1, Errori: 0, Warning: 0
keys Return
choose Archivi > Chiudi tutte le finestre
make file Listino Belli.txt: Codice|EAN|Descrizione|Listino|Sconto;B77|8009876000192|POMPA|30|40
do take in: Listino Belli
fill Fornitore: C00001
press Continua
see il codice inizia con F
keys Return
fill Fornitore: F00005
press Continua
press Avvia
see Schede importate: 1, Errori: 0, Warning: 0
keys Return
do suppliers of: AQ19
cell 1 Suo codice: IP9
cell 1 Prezzo: 19,00
cell 2 Fornitore: F00005
cell 2 Suo codice: B77
cell 2 Prezzo: 18,00
field Prezzo di catalogo:
keys Escape
choose Archivi > Chiudi tutte le finestre

# A third one has room, a fourth one hasn't. Whoever is the usual one now gets the prices of a list that names nobody.
make file fornitori.txt: Codice|Ragione sociale;F00061|Pompe Tre;F00062|Pompe Quattro
choose Manutenzione > Importa…
pick Archivio: Clienti e fornitori
file ~/fornitori.txt
press Importa
press Avvia
see Schede importate: 2, Errori: 0
keys Return
close
make file Listino Tre.txt: EAN|Prezzo;8009876000192|17
do take in: Listino Tre
fill Fornitore: F00061
press Continua
press Avvia
see Schede importate: 1, Errori: 0, Warning: 0
keys Return
close
do take in: Listino Tre
fill Fornitore: F00062
press Continua
press Avvia
see Questo articolo ha già tre fornitori
keys Return
do suppliers of: AQ19
fill Fornitore attuale: 2
press OK
keys Ctrl+S
choose Archivi > Chiudi tutte le finestre
make file Listino usuale.txt: EAN|Prezzo;8009876000192|16
do take in: Listino usuale
press Continua
press Avvia
see Schede importate: 1, Errori: 0, Warning: 0
keys Return
do suppliers of: AQ19
cell 1 Prezzo: 19,00
cell 2 Prezzo: 16,00
cell 3 Prezzo: 17,00
keys Escape
choose Archivi > Chiudi tutte le finestre

# A buyer's own list has our codes and names the second supplier beside his price: the first one stays. Where the price is the same only the name is corrected.
make file acquisti.txt: Codice|Fornitore|Suo codice|Prezzo acquisto;AQ18|F00004|P18|10,50
do take in: acquisti
press Avvia
see Schede importate: 1, Errori: 0, Warning: 0
keys Return
close
make file acquisti.txt: Codice|Fornitore|Suo codice|Prezzo acquisto;AQ18|F00061|P18|10,50
do take in: acquisti
press Avvia
see Schede importate: 1, Errori: 0, Warning: 0
keys Return
close
make file acquisti 2.txt: Codice|Fornitore|Suo codice|Prezzo acquisto;AQ18|F00005|B18|9,80
do take in: acquisti 2
press Avvia
see Schede importate: 1, Errori: 0, Warning: 0
keys Return
close
make file acquisti 3.txt: Codice|Fornitore|Prezzo acquisto;AQ18|F00005|9,90
do take in: acquisti 3
press Avvia
see Schede importate: 1, Errori: 0, Warning: 0
keys Return
do suppliers of: AQ18
cell 1 Fornitore: F00061
cell 1 Suo codice: P18
cell 1 Prezzo: 10,50
cell 2 Fornitore: F00005
cell 2 Suo codice: B18
cell 2 Prezzo: 9,90
cell 3 Fornitore:
