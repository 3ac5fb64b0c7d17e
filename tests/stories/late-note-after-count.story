# The shelf is counted at the end of the month, and corrected. Then a delivery note turns up whose goods had gone by then: they don't leave again, nor do
# they come back when it is corrected or deleted. What left after the count does.
today 31/03/2026
steps note on
    choose Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: DT
    fill Data: #
    fill Cliente: C00002
    fill-cell 1 Articolo: TAZ
steps stock is
    choose Archivi > Chiudi tutte le finestre
    choose Magazzino > Articoli
    open TAZ
    field Giacenza: #
    choose Archivi > Chiudi tutte le finestre
begin in moved
choose Magazzino > Inventario fisico
press Conteggi
fill-cell 2 Contato: 40
keys Ctrl+S
pick Registra le rettifiche: Sì
press Stampa
press Avvia
printed TAZ | 43,00 | 40,00 | -3,00
press Registra
see Articoli rettificati: 1
keys Return
quit
today 02/04/2026
start again
do note on: 30/03/2026
fill-cell 1 Quantità: 3
keys Ctrl+S
see Dopo il conteggio del 31/03/2026 la giacenza è stata rettificata. Articoli: TAZ.
picture late-note-after-count
keys Return
see Salvato
do stock is: 40

# It is corrected, confirmed, and deleted.
choose Vendite > Documenti di vendita
open Hotel Gabbiano
press Modifica
fill-cell 1 Quantità: 5
keys F9 Return Return Escape
see Da fatturare
do stock is: 40
choose Vendite > Documenti di vendita
open Hotel Gabbiano
keys Escape Delete
see Elimina
press Elimina
do stock is: 40

# These left later, whatever the paper says.
do note on: 30/03/2026
fill-cell 1 Quantità: 3
keys Ctrl+S
press Uscita dopo
see Salvato
do stock is: 37

# A parcel of then
choose Magazzino > Movimenti di magazzino
keys Ctrl+N
fill Data: 30/03/2026
fill Causale: ACQ
fill Cliente/fornitore: F00004
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 12
keys Ctrl+S
press Già arrivata
see Salvat
do stock is: 37

# A parcel is abandoned, as one of its quantities isn't known: what was said of it doesn't count for the next one.
steps parcel
    fill Data: 30/03/2026
    fill Causale: ACQ
    fill Cliente/fornitore: F00004
    fill-cell 1 Articolo: TAZ
    fill-cell 1 Quantità: 10
choose Magazzino > Movimenti di magazzino
keys Ctrl+N
do parcel
fill-cell 2 Articolo: MAC
keys Ctrl+S
press Già arrivata
press Annulla
press Precedente
press Abbandona
keys Ctrl+N
do parcel
keys Ctrl+S
press Arrivata dopo
see Salvat
do stock is: 47

# A note of today
do note on: 02/04/2026
fill-cell 1 Quantità: 1
keys Ctrl+S
see Salvato
do stock is: 46
