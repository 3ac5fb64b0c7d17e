# An invoice is typed of what a delivery note has brought. Norvo offers the note's own invoice, and takes its goods out where there is more.
today 31/03/2026
screen 1366 768
steps sell
    choose Archivi > Chiudi tutte le finestre
    choose Vendite > Documenti di vendita
    keys Ctrl+N
    fill Cliente: C00002
    fill Tipo: #
    fill-cell 1 Articolo: TAZ
    fill-cell 1 Quantità: 3
begin in counter
choose Magazzino > Articoli
do sell: DT
keys F9 Return Return Escape
see Da fatturare
do sell: DT
fill-cell 1 Articolo: POSA
fill-cell 1 Quantità: 1
keys F9 Return Return Escape
see Da fatturare

# There is nothing else: the window that invoices delivery notes comes with this one chosen.
do sell: FT
keys Ctrl+S
row 1: Del DdT 1, da fatturare TAZ (31/03/2026)
keys Return
see Il DdT 1 è ancora da fatturare
press Fattura il DdT
field Data delle fatture: 31/03/2026
press Stampa
press Avvia
press Crea le fatture
see Fatture create: 1, fino alla n. 1. Documenti di trasporto fatturati: 1.
keys Return
printed DdT nr. 1 del 31/03/26
keys Escape
keys Escape
field Totale:
keys Escape
press Abbandona

# Five are typed, three of them delivered, and a machine beside them.
do sell: DT
keys F9 Return Return Escape
see Da fatturare
do sell: FT
fill-cell 1 Quantità: 5
fill-cell 2 Articolo: MAC
fill-cell 2 Quantità: 1
keys Ctrl+S
keys Return
see Ciò che è nel DdT 3 avrà la sua fattura
keys Return
see Salvat
cell 1 Quantità: 2
cell 2 Articolo: MAC
field Totale: 286,70
