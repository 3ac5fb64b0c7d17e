# The discounts that a firm gives by maker, and its net prices, come in from plain lists. What is listed later joins what is there.
steps take in
    choose Manutenzione > Importa…
    pick Archivio: Classi di sconto
    file ~/#.csv
    press Importa
steps shut
    keys Return
    choose Archivi > Chiudi tutte le finestre
today 07/01/2026
begin in counter
choose Manutenzione > Importa…
make file fornitori.csv: Codice|Ragione sociale;F00041|Gelpast S.p.A.;F00042|Frutta Più S.r.l.
pick Archivio: Clienti e fornitori
file ~/fornitori.csv
press Importa
press Avvia
do shut
make file sconti.csv: Cliente|Ragione sociale|Produttore|Sconto %;Hotel Gabbiano|Hotel Gabbiano|Gelpast S.p.A.|15%;C00002||Frutta Più S.r.l.|8;Nessuno||Gelpast S.p.A.|5
do take in: sconti
press Avvia
see importate: 1, Errori: 1
do shut
make file prezzi.csv: Cliente|Articolo|Prezzo;C00002|MAC|123,45
do take in: prezzi
press Avvia
see importate: 1, Errori: 0
do shut
make file sconti nuovi.csv: Cliente|Produttore|Sconto;C00002|F00041|20
do take in: sconti nuovi
press Avvia
see cambiate: 1
do shut
choose Vendite > Classi di sconto
keys Home Return
cell 1 Sconto: 20
cell 2 Produttore: F00042
cell 2 Sconto: 8
cell 3 Articolo: MAC
cell 3 Prezzo netto: 123,45
choose Archivi > Chiudi tutte le finestre
# As another program writes them: with barcodes, with the maker beside the article, and with what Norvo has no place for.
choose Manutenzione > Importa…
make file articoli.csv: Codice|Descrizione|Codice a barre;LATTE|Latte|8001234500011
pick Archivio: Articoli
file ~/articoli.csv
press Importa
press Avvia
do shut
make file altri.csv: Cliente|Articolo|Descrizione|Produttore|Sconto|Sconto 2;C00002|8001234500011|Latte|Gelpast S.p.A.|12|5;|MAC|Macinacaffè|Gelpast S.p.A.|7|
do take in: altri
see Sconto 2
not see Descrizione
press Importa le altre
press Avvia
see importate: 1, Errori: 1
do shut
choose Vendite > Classi di sconto
rows 1
keys Home Return
cell 4 Articolo: LATTE
cell 4 Produttore:
cell 4 Sconto: 12
