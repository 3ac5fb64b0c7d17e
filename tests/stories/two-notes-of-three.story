# An invoice is typed of what two delivery notes have brought. The customer has a third one between them, which waits for its own invoice.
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
steps confirm
    keys F9 Return Return Escape
    see Da fatturare
begin in counter
choose Magazzino > Articoli
do sell: DT
do confirm
do sell: DT
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
do confirm
do sell: DT
do confirm
do sell: FT
fill-cell 1 Quantità: 6
keys Ctrl+S
row 1: Di DdT da fatturare DdT 1, 3: TAZ
keys Return
press Fattura il DdT
press Stampa
press Avvia
press Crea le fatture
see Documenti di trasporto fatturati: 2
