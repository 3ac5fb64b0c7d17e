# The hotel says on the telephone what comes back, and the office credits it. The driver counts it, and his note has another number: it is the same goods
# all the same, and the month's invoice would credit them once more.
today 18/03/2026
steps new
    choose Archivi > Chiudi tutte le finestre
    choose Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: #
    fill Cliente: C00002
steps cups
    fill-cell 1 Articolo: TAZ
    fill-cell 1 Quantità: #
steps jugs
    fill-cell 1 Articolo: MAC
    fill-cell 1 Quantità: #
steps sugar
    fill-cell 1 Articolo: ZUC
    fill-cell 1 Quantità: #
steps confirm
    keys F9 Return Return Escape
    not see Da confermare
steps give up
    keys Return
    keys Escape
    press Abbandona
begin in counter
choose Magazzino > Articoli
do new: FT
do cups: 20
fill-cell 2 Articolo: MAC
fill-cell 2 Quantità: 10
do confirm

# The credit note had the date of another month, and nobody was asked: whoever makes the invoices is.
do new: NC
fill Data: 01/02/2026
do sugar: 4
keys Ctrl+S
see Salvat
do new: DT
do sugar: -3
do confirm
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
open 01/02/2026
press Modifica
fill Data: 18/03/2026
do confirm
choose Archivi > Chiudi tutte le finestre
choose Vendite > Fatturazione differita e stampa in serie
press Stampa
see ZUC è anche nella nota di credito 1/NC del 18/03/2026, con quantità 4
keys Escape

# More of them, fewer, and beside other goods
do new: NC
do cups: 12
do confirm
do new: DT
do cups: -13
keys Ctrl+S
see ha già reso TAZ: è nella nota di credito 2/NC del 18/03/2026, con quantità 12. Se è la stessa merce
picture credited-then-counted
do give up
do new: DT
fill-cell 1 Articolo: ZUC
fill-cell 1 Quantità: 5
fill-cell 2 Articolo: TAZ
fill-cell 2 Quantità: -11
keys Ctrl+S
see con quantità 12
press Salva così
see Salvat

# The answer is remembered, also as the number is corrected.
fill-cell 2 Quantità: -10
keys Ctrl+S
see Salvat
do new: DT
do cups: -2
keys Ctrl+S
see Salvat

# Only the price was too high: the jugs that come back later are others.
do new: NC
do jugs: 4
fill-cell 1 Prezzo: 10
fill Causale:
keys Ctrl+S
see Salvat
do new: DT
do jugs: -3
keys Ctrl+S
see Salvat

# The month's invoice has taken off what the driver brought, and the office credits what it was told.
steps other customer
    do new: #
    fill Cliente: C00001
do other customer: DT
do jugs: 5
do confirm
do other customer: DT
do jugs: -3
do confirm
choose Archivi > Chiudi tutte le finestre
choose Vendite > Fatturazione differita e stampa in serie
press Stampa
press Continua
press Avvia
press Crea le fatture
keys Return
do other customer: NC
do jugs: 4
keys Ctrl+S
see con quantità 3
