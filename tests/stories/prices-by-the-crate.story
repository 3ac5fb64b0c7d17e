# Drinks are priced by the crate of 24 bottles. Who buys a crate pays what the list says of it, however many decimals the firm's prices have, and so does the firm itself.
steps decimals
    choose Manutenzione > Impostazioni dell'azienda
    press Archivio
    fill Dei prezzi in euro: #
    press Salva
    keys Return
    choose Archivi > Chiudi tutte le finestre
steps bring
    choose Manutenzione > Importa…
    pick Archivio: #
steps take
    file ~/#.csv
    press Importa
steps has come
    press Avvia
    see importate: 1, Errori: 0, Warning: 0
    keys Return
    close
steps sell a hundred crates to
    choose Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: FT
    fill Cliente: #
    fill-cell 1 Articolo: PILS33
    fill-cell 1 U.m.: CS
    fill-cell 1 Quantità: 100
steps for
    cell 1 Importo: #
    keys Escape
    press Abbandona
    choose Archivi > Chiudi tutte le finestre
today 01/10/2026
begin in counter
make file articoli.csv: Codice,Descrizione,Unità di misura,Seconda unità,Pezzi per confezione,IVA,Prezzo di vendita,Codice a barre;PILS33,Birra Pils 33 cl,BT,CS,24,22,"1,30",8009876000185
do bring: Articoli
do take: articoli
do has come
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
make file listino.csv: Listino,Articolo,UM,Prezzo;1,PILS33,CS,"26,35"
do bring: Prezzi dei listini
do take: listino
do has come
do sell a hundred crates to: C00002
do for: 2.635,00

# The card shows the price of a bottle, and saves it as it is. So does a list that comes back.
choose Magazzino > Articoli
open PILS33
press Listino…
press Scegli
press Vendita
field Prezzo di listino: 1,10
press Modifica
fill Vendita minima: 2
keys Ctrl+S
choose Archivi > Chiudi tutte le finestre
choose Manutenzione > Esporta…
pick Archivio: Prezzi dei listini
file ~/usciti.csv
press Esporta
press Avvia
keys Return
close
do bring: Prezzi dei listini
do take: usciti
press Avvia
see importate: 0, Errori: 0
not see Cambiate qui
keys Return
close
do sell a hundred crates to: C00002
do for: 2.635,00

# With more decimals, too. A list of articles says the crate's price beside our code or the barcode, with VAT or without it.
do decimals: 4
do sell a hundred crates to: C00002
do for: 2.635,00
make file nostri.csv: Codice,UM,Prezzo;PILS33,CS,"26,30"
do bring: Articoli
do take: nostri
do has come
do sell a hundred crates to: C00001
do for: 2.630,00
do decimals: 2
make file al pubblico.csv: Codice,UM,Prezzo con IVA;PILS33,CS,"32,15"
do bring: Articoli
do take: al pubblico
do has come
do sell a hundred crates to: C00001
do for: 2.635,00

# What the brewery asks for a crate is what an order says, whether it calls that a price, or a list with a discount or without.
steps order a hundred crates for
    choose Ordini > Ordini a fornitori
    keys Ctrl+N
    fill Fornitore: F00004
    fill-cell 1 Articolo: PILS33
    fill-cell 1 U.m.: CS
    fill-cell 1 Quantità: 100
    cell 1 Importo: #
    keys Escape
    press Abbandona
    choose Archivi > Chiudi tutte le finestre
make file Listino Birreria.csv: EAN,Descrizione,UM,Prezzo acquisto;8009876000185,Pils,CS,"18,45"
do bring: Articoli
do take: Listino Birreria
press Continua
do has come
do order a hundred crates for: 1.845,00
make file Listino Birreria.csv: EAN,Descrizione,UM,Listino;8009876000185,Pils,CS,"18,55"
do bring: Articoli
do take: Listino Birreria
press Continua
do has come
do order a hundred crates for: 1.855,00
make file Listino Birreria.csv: EAN,Descrizione,UM,Listino,Sconto;8009876000185,Pils,CS,"18,55",10
do bring: Articoli
do take: Listino Birreria
press Continua
do has come
do order a hundred crates for: 1.669,50

# So is what another brewery leaves of its own list price.
make file Listino Due.csv: EAN,Descrizione,UM,Listino,Sconto;8009876000185,Pils,CS,"19,50",10
do bring: Articoli
do take: Listino Due
fill Fornitore: F00005
press Continua
do has come
steps order a hundred crates from F00005 for
    choose Ordini > Ordini a fornitori
    keys Ctrl+N
    fill Fornitore: F00005
    fill-cell 1 Articolo: PILS33
    fill-cell 1 U.m.: CS
    fill-cell 1 Quantità: 100
    cell 1 Importo: #
    keys Escape
    press Abbandona
    choose Archivi > Chiudi tutte le finestre
do order a hundred crates from F00005 for: 1.755,00

# A list that is made of another has its prices by the crate, as they are or with ten per cent more.
steps vary list 2 by
    choose Magazzino > Variazione dei prezzi
    fill Listino: 2
    pick Parti da: Un altro prezzo
    pick Origine: Di un listino
    fill Dal listino: 1
    fill Variazione: #
    press Varia
    press Avvia
    keys Return
    close
choose Vendite > Listini
keys Ctrl+N
fill Numero: 2
fill Descrizione: Negozi
keys Ctrl+S
keys Escape
close
choose Archivi > Clienti e fornitori
open Aurora
press Modifica
press Condizioni
fill Listino: 2
keys Ctrl+S
choose Archivi > Chiudi tutte le finestre
do vary list 2 by: 0
do sell a hundred crates to: C00001
do for: 2.635,00
do vary list 2 by: 10
do sell a hundred crates to: C00001
do for: 2.899,00

# So has one that is brought to five cents, and then follows the list of the crates by itself.
choose Vendite > Listini
open Negozi
press Modifica
pick Ricavati da: Un altro listino
fill Listino di riferimento: 1
fill Variazione: 10
keys Ctrl+S
see Variazione dei prezzi
pick Lascia i prezzi scritti a mano: No
fill Arrotonda a: 0,05
press Varia
press Avvia
keys Return
choose Archivi > Chiudi tutte le finestre
do sell a hundred crates to: C00001
do for: 2.900,00
make file listino.csv: Listino,Articolo,UM,Prezzo;1,PILS33,CS,"27,45"
do bring: Prezzi dei listini
do take: listino
do has come
do sell a hundred crates to: C00001
do for: 3.020,00

# Ten loose bottles have a price that gives their amount on paper, too.
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: FT
fill Cliente: C00002
fill-cell 1 Articolo: PILS33
fill-cell 1 Quantità: 10
keys F9 Return
printed PILS33 | Birra Pils 33 cl | BT | 10 | 1,14375 | 11,44
