# January's list has a price where it changes, and an empty cell where it doesn't. The others stay, unless whoever brings it in says that they are to go.
steps bring
    choose Manutenzione > Importa…
    pick Archivio: #
steps take
    file ~/#.csv
    press Importa
    press Avvia
steps coffee and cups cost
    choose Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: FT
    fill Cliente: C00002
    fill-cell 1 Articolo: MAC
    fill-cell 2 Articolo: TAZ
    cell 1 Prezzo: 155,00
    cell 2 Prezzo: #
    keys Escape
    press Abbandona
    choose Archivi > Chiudi tutte le finestre
today 20/12/2026
begin in counter
choose Vendite > Listini
keys Ctrl+N
fill Numero: 1
fill Descrizione: Bar
keys Ctrl+S
keys Escape
close
choose Archivi > Clienti e fornitori
open Hotel Gabbiano
press Modifica
press Condizioni
fill Listino: 1
keys Ctrl+S
choose Archivi > Chiudi tutte le finestre
make file listino.csv: Listino,Articolo,Prezzo;1,MAC,"150,00";1,TAZ,"20,00"
do bring: Prezzi dei listini
do take: listino
see Schede importate: 2, Errori: 0
keys Return
make file gennaio.csv: Listino,Articolo,Prezzo;1,MAC,"155,00";1,TAZ,;1,ZUC,
do take: gennaio
see Schede che qui hanno un prezzo, mentre nel file la cella è vuota: 1 (1 TAZ)
keys Return
see Schede importate: 1, Errori: 0, Warning: 0
keys Return
close
do coffee and cups cost: 20,00

do bring: Prezzi dei listini
do take: gennaio
press Togli i prezzi
see Schede importate: 1, Errori: 0, Warning: 0
keys Return
close
do coffee and cups cost: 22,50

# Who types a price after that, and brings the same list again, is asked again.
choose Magazzino > Articoli
open TAZ
press Modifica
press Listino…
press Scegli
press Vendita
fill Prezzo di listino: 21
keys Ctrl+S
choose Archivi > Chiudi tutte le finestre
do coffee and cups cost: 21,00
do bring: Prezzi dei listini
do take: gennaio
press Togli i prezzi
see Schede importate: 1, Errori: 0, Warning: 0
keys Return
close
do coffee and cups cost: 22,50

# In a list of articles whatever else it says changes.
make file articoli.csv: Codice,Descrizione,Prezzo;TAZ,Tazze,;ZUC,Zucchero,"28,00"
do bring: Articoli
do take: articoli
see è vuota: 1 (TAZ)
keys Return
see Schede importate: 2, Errori: 0, Warning: 0
keys Return
close
choose Magazzino > Articoli
row 4: TAZ Tazze 22,50
choose Archivi > Chiudi tutte le finestre

# That a price goes, twice, doesn't bring a corrected description back.
steps cups have
    choose Magazzino > Articoli
    open TAZ
    press Modifica
    fill Descrizione: #
    fill Prezzo: 21
    keys Ctrl+S
    choose Archivi > Chiudi tutte le finestre
    do bring: Articoli
    do take: articoli
    press Togli i prezzi
    see Schede cambiate qui nel frattempo, e non nel file: 1 (TAZ)
    keys Return
    see Schede importate: 1, Errori: 0
    keys Return
    close
    choose Magazzino > Articoli
    row 4: TAZ #
    not see 21,00
    choose Archivi > Chiudi tutte le finestre
do cups have: Tazzine
do cups have: Tazze da tè

# A shop's has its prices with VAT.
make file negozio.csv: Codice,Prezzo con IVA;TAZ,"30,50";MAC,"244,00"
do bring: Articoli
do take: negozio
see Schede importate: 2, Errori: 0
keys Return
make file negozio in gennaio.csv: Codice,Prezzo con IVA;TAZ,;MAC,"250,10"
do take: negozio in gennaio
see è vuota: 1 (TAZ)
keys Return
see Schede importate: 1, Errori: 0
keys Return
close
choose Magazzino > Articoli
row 2: MAC Macinacaffè 205,00
row 4: TAZ Tazze da tè 25,00
close
do bring: Articoli
do take: negozio in gennaio
press Togli i prezzi
see Schede importate: 1, Errori: 0
keys Return
close
choose Magazzino > Articoli
not see 25,00
choose Archivi > Chiudi tutte le finestre

# What a supplier asks stays, too, or follows from his new discount.
steps purchase price
    choose Magazzino > Articoli
    open #
    press Acquisto
steps is
    field Prezzo di acquisto: #
    choose Archivi > Chiudi tutte le finestre
make file acquisti.csv: Codice,Prezzo di catalogo,Sconto (fornitore),Prezzo di acquisto;TAZ,"20,00",10,"18,00";ZUC,,,"12,00"
do bring: Articoli
do take: acquisti
see Schede importate: 2, Errori: 0
keys Return
make file acquisti in gennaio.csv: Codice,Prezzo di catalogo,Sconto (fornitore),Prezzo di acquisto;TAZ,,15,;ZUC,,5,
do take: acquisti in gennaio
see è vuota: 2 (TAZ, ZUC)
keys Return
see Schede importate: 2, Errori: 0
keys Return
close
do purchase price: TAZ
do is: 17,00
do purchase price: ZUC
do is: 12,00
do bring: Articoli
do take: acquisti in gennaio
press Togli i prezzi
keys Return
close
do purchase price: ZUC
do is:

# A cost follows from the loads, and no list takes it off: there is nothing to ask.
choose Magazzino > Movimenti di magazzino
keys Ctrl+N
fill Causale: ACQ
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
fill-cell 1 Valore unitario: 90
keys Ctrl+S
choose Archivi > Chiudi tutte le finestre
make file costi.csv: Codice,Descrizione,Ultimo costo;MAC,Macinacaffè da banco,;ZUC,Zucchero di canna,
do bring: Articoli
do take: costi
see Schede importate: 2, Errori: 0
