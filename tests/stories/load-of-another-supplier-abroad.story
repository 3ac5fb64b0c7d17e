# A load is typed for the supplier who has its goods on order, in dollars, and belongs to another one: it costs what that one asks, and what was typed by hand stays.
today 31/03/2026
steps show
    choose Archivi > Chiudi tutte le finestre
    choose #
steps order from
    do show: Ordini > Ordini a fornitori
    keys Ctrl+N
    fill Fornitore: #
steps confirm
    keys F9 Return Escape
    see Confermato
steps correct
    do show: Magazzino > Movimenti di magazzino
    open ACQ
    press Modifica
    fill Cliente/fornitore: #
steps dollars for an euro
    do show: Contabilità > Valute
    open Dollaro
    press Modifica
    fill Cambio in euro: #
    keys Ctrl+S
begin in counter
choose Contabilità > Valute
do dollars for an euro: 1,10
do show: Archivi > Clienti e fornitori
open F00004
press Modifica
press Condizioni
fill Valuta: US
keys Ctrl+S
do show: Magazzino > Articoli
open MAC
press Modifica
press Acquisto
fill Prezzo di acquisto: 95
keys Ctrl+S
do order from: F00004
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 3
fill-cell 1 Prezzo: 76
fill-cell 2 Articolo: ZUC
fill-cell 2 Quantità: 3
fill-cell 2 Prezzo: 11
fill-cell 3 Articolo: TAZ
fill-cell 3 Quantità: 9
fill-cell 3 Prezzo: 7
do confirm

do show: Magazzino > Movimenti di magazzino
keys Ctrl+N
fill Causale: ACQ
fill Cliente/fornitore: F00004
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 2
fill-cell 2 Articolo: ZUC
fill-cell 2 Quantità: 5
fill-cell 3 Articolo: TAZ
fill-cell 3 Quantità: 2
fill-cell 3 Valore unitario: 6,50
keys Ctrl+S
row 1: Ordinata
keys Return
see Salvato
do dollars for an euro: 1,20
do correct: F00005
cell 1 Valore unitario: 95,00
cell 2 Quantità: 3
cell 2 Valore unitario:
cell 3 Quantità: 2
cell 3 Valore unitario:
cell 4 Valore unitario: 6,50
keys Ctrl+S
see Salvato

# His own order has another price than his card; and so has the first one's, once the load is his again.
do order from: F00005
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 3
fill-cell 1 Prezzo: 80
do confirm
do correct: F00004
keys Ctrl+S
row 1: Ordinata Ordine 1
keys Return
see Salvato
cell 1 Valore unitario: 63,33
cell 2 Valore unitario: 9,17
cell 3 Valore unitario: 9,17
cell 4 Valore unitario: 6,50
do correct: F00005
keys Ctrl+S
row 1: Ordinata Ordine 2
keys Return
see Salvato
cell 1 Valore unitario: 80,00
cell 2 Valore unitario:

# A copy
keys Ctrl+D
fill Cliente/fornitore: F00004
cell 1 Valore unitario: 95,00
cell 4 Valore unitario: 6,50
keys Escape
press Abbandona
quit
