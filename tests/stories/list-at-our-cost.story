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

# Whoever has only loaded his goods, and typed no purchase price, is asked, too, also once they are sold out and the
# year has turned.
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Articoli
keys Ctrl+N
fill Codice: PEN
fill Descrizione: Penna blu
fill Prezzo: 1,20
keys Ctrl+S
see Salvato PEN
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Movimenti di magazzino
keys Ctrl+N
fill Causale: ACQ
fill-cell 1 Articolo: PEN
fill-cell 1 Quantità: 500
fill-cell 1 Valore unitario: 0,55
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Movimenti di magazzino
keys Ctrl+N
pick Tipo: Scarico
fill Causale: BAN
fill-cell 1 Articolo: PEN
fill-cell 1 Quantità: 500
keys Ctrl+S
see Salvato
quit

today 15/01/2027
start again PRESET
choose Manutenzione > Apri un nuovo esercizio…
press Procedi
press Avvia
keys Return
make file listino.csv: Codice|Descrizione|Prezzo;PEN|Penna blu|0,60
choose Manutenzione > Importa…
pick Archivio: Articoli
do take in: listino
field Prezzi: Di un fornitore
press Continua
press Avvia
see Schede nuove: 0, cambiate: 1
keys Return
close
choose Magazzino > Articoli
open PEN
field Prezzo: 1,20
press Acquisto
field Prezzo di acquisto: 0,60
