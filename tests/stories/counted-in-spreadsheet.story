# In June the shelves are counted into a spreadsheet. It comes in as counts, which the inventory corrects the stock by: it was taken as the stock of New Year,
# and what had been loaded since came on top.
today 15/06/2026
begin in moved
make file conta.txt: Articolo|Quantità;MAC|7;TAZ|0;ZUC|
choose Manutenzione > Importa…
pick Archivio: Movimenti di magazzino
file ~/conta.txt
press Importa
fill Data del conteggio: 31/12/2025
press Continua
see La data è fuori dall'esercizio
keys Escape
fill Data del conteggio: 15/06/2026
press Continua
press Avvia
see Schede importate: 2, Errori: 0, Warning: 0
see Articoli contati: 2
keys Return
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Articoli
open MAC
field Giacenza: 4
choose Archivi > Chiudi tutte le finestre

steps correct the stock
    choose Magazzino > Inventario fisico
    pick Stampa: Differenze
    pick Registra le rettifiche: Sì
    press Stampa
    press Avvia
    press Registra
    keys Return
do correct the stock
printed MAC | 4,00 | 7,00 | 3,00
printed TAZ | 43,00 | 0,00 | -43,00
not printed ZUC
choose Archivi > Chiudi tutte le finestre

# Counted again by boxes, in two places of one deposit, and by somebody who can't spell
make file unità.txt: Codice|Seconda unità|Che contiene;MAC|CF|12
choose Manutenzione > Importa…
pick Archivio: Articoli
file ~/unità.txt
press Importa
press Avvia
see Errori: 0
keys Return
make file deposito.txt: Articolo|Quantità|U.m.|Deposito;MAC|2|Conf.|01;MAC|1|pezzi|;TAZ|4||99;TAZZ|4||01
pick Archivio: Movimenti di magazzino
file ~/deposito.txt
press Importa
press Continua
press Avvia
see Schede importate: 1, Errori: 2
keys Return
choose Archivi > Chiudi tutte le finestre
do correct the stock
printed MAC | 7,00 | 25,00 | 18,00
not printed TAZ
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Articoli
open MAC
field Giacenza: 25
choose Archivi > Chiudi tutte le finestre

# Where a line of an article can't be read, the others wait for it: once corrected, it would replace them
make file scaffali.txt: Articolo|Quantità;TAZ|30;TAZ|dodici;ZUC|5
choose Manutenzione > Importa…
pick Archivio: Movimenti di magazzino
file ~/scaffali.txt
press Importa
press Continua
press Avvia
see Schede importate: 1, Errori: 2
keys Return
change file *scaffali.err: dodici => 12
file *scaffali.err
press Importa
press Continua
press Avvia
see Schede importate: 1, Errori: 0, Warning: 0
keys Return

# One deposit counted again takes back the count of all together, and says so
make file negozio.txt: Articolo|Quantità|Deposito;ZUC|3|2
file ~/negozio.txt
press Importa
press Continua
press Avvia
see Schede importate: 1, Errori: 0, Warning: 1
keys Return
written *negozio.msg: Contato prima: 5
choose Archivi > Chiudi tutte le finestre
do correct the stock
printed TAZ | 0,00 | 42,00 | 42,00
