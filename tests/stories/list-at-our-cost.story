# A supplier's list has our codes, and doesn't say whose it is: his prices are hardly more than we pay, and aren't taken for ours.
today 12/05/2026
begin in preset
steps take in
    file ~/#.csv
    press Importa
make file articoli.csv: Codice|Descrizione|Costo|Prezzo;MAC|Macinacaffè|80|190;TAZ|Tazzine|9|22,50;ZUC|Zucchero|14|26
choose Manutenzione > Importa…
pick Archivio: Articoli
do take in: articoli
press Avvia
see Schede nuove: 3
keys Return
make file listino.csv: Codice|Descrizione|Prezzo;MAC|Macinacaffè|82;TAZ|Tazzine|9,50;ZUC|Zucchero|14,50
do take in: listino
field Prezzi: Di un fornitore
press Continua
press Avvia
see Schede nuove: 0, cambiate: 3
keys Return

# Nobody is asked about our own new prices, nor about those of a promotion.
make file promozione.csv: Codice|Descrizione|Prezzo;MAC|Macinacaffè|150;TAZ|Tazzine|18;ZUC|Zucchero|22
do take in: promozione
press Avvia
see Schede nuove: 0, cambiate: 3
keys Return
close
choose Magazzino > Articoli
open MAC
field Prezzo: 150,00
press Acquisto
field Prezzo di acquisto: 82,00
