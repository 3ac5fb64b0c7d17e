# The shelves are counted in the morning, while two desks go on selling and the carrier comes. In the evening the stock is corrected by what was missing
# then, and nothing of what was sold or delivered since is taken for a difference.
today 31/03/2026
steps show
    choose Archivi > Chiudi tutte le finestre
    choose #
steps sell
    do show: Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: DT
    fill Cliente: C00002
    fill-cell 1 Articolo: TAZ
    fill-cell 1 Quantità: #
    keys F9 Return Return Escape
    see Da fatturare
steps load
    do show: Magazzino > Movimenti di magazzino
    keys Ctrl+N
    fill Causale: ACQ
    fill Cliente/fornitore: F00004
    fill-cell 1 Articolo: #
    fill-cell 1 Quantità: 40
    fill-cell 1 Valore unitario: 9
    keys Ctrl+S
    see Salvat
steps differences
    pick Stampa: Differenze
    pick Registra le rettifiche: Sì
    press Stampa
    press Avvia
steps stock of TAZ
    do show: Magazzino > Articoli
    open TAZ
    field Giacenza: #
begin in counter
open the network
at anna
start --client
press È la stessa
choose Magazzino > Inventario fisico
press Conteggi
cell 2 Giacenza: 70
cell 3 Giacenza: 70

# Sold while the counts are typed
at server
choose Magazzino > Articoli
do sell: 5
at anna
fill-cell 2 Contato: 69
fill-cell 3 Contato: 110
keys Ctrl+S
see I conteggi da soli
press Conteggi
cell 2 Giacenza: 65
cell 2 Contato: 64
keys Escape

# The cups come after they were counted. The sugar stood on its shelf already, and its paper is typed now.
at server
do load: TAZ
do load: ZUC

# Sold under the list of differences
at anna
do differences
printed TAZ | 105,00 | 104,00 | -1,00
not printed ZUC
at server
do sell: 4
at anna
press Registra
see Articoli rettificati: 1.
keys Return
do stock of TAZ: 100

# The last note was wrong: the cups are still here.
at server
do show: Vendite > Documenti di vendita
keys End
press Elimina
press Elimina
do stock of TAZ: 104
do show: Magazzino > Articoli
open ZUC
field Giacenza: 110
at anna
quit
at server
quit

# Yesterday evening's count is typed in the morning between two sales, and its day is given with the differences.
today 02/04/2026
start again COUNTER
choose Magazzino > Articoli
do sell: 2
do show: Magazzino > Inventario fisico
press Conteggi
fill-cell 2 Contato: 103
keys Ctrl+S
do sell: 5
do show: Magazzino > Inventario fisico
fill Data del conteggio: 01/04/2026
pick Stampa: Differenze
pick Registra le rettifiche: Sì
press Stampa
press Confronta
press Avvia
printed TAZ | 104,00 | 103,00 | -1,00
press Registra
keys Return
do stock of TAZ: 96
