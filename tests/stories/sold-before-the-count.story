# The shelves are counted after closing, and corrected. What the counter has sold is typed only then: it had gone as they were counted, and doesn't leave again.
today 31/03/2026
steps stock is
    choose Archivi > Chiudi tutte le finestre
    choose Magazzino > Articoli
    open TAZ
    field Giacenza: #
    choose Archivi > Chiudi tutte le finestre
steps sold
    choose Magazzino > Movimenti di magazzino
    keys Ctrl+N
    pick Tipo: Scarico
    fill Causale: BAN
    fill-cell 1 Articolo: TAZ
    fill-cell 1 Quantità: #
    keys Ctrl+S
begin in moved
choose Magazzino > Inventario fisico
press Conteggi
fill-cell 2 Contato: 40
keys Ctrl+S
pick Stampa: Differenze
pick Registra le rettifiche: Sì
press Stampa
press Avvia
printed TAZ | 43,00 | 40,00 | -3,00
press Registra
keys Return
do stock is: 40
do sold: 3
see Al momento del conteggio questa merce era già uscita?
press Già uscita
see Salvat
do stock is: 40

# One more customer
do sold: 1
press Uscita dopo
see Salvat
do stock is: 39
