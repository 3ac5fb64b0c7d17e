# A customer has paid 40 boxes that he fetches when he wants. Some come back, some are credited, and the invoice is written again: he gets what he has paid, and the stock is what lies on the shelf.
today 07/09/2026
steps show
    choose Archivi > Chiudi tutte le finestre
    choose #
steps sell
    do show: Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: #
    fill Cliente: C00002
steps fetch
    do sell: DT
    fill-cell 1 Articolo: TAZ
    fill-cell 1 Quantità: #
    keys Ctrl+S
steps issue
    keys F9 Return Return Escape
    not see Da confermare
steps stock
    do show: Magazzino > Articoli
    open TAZ
    press Depositi
    cell 1 Quantità: #
steps credit
    do show: Vendite > Documenti di vendita
    open FT
    keys Ctrl+D
    fill Tipo: NC
    fill-cell 1 Quantità: #
    keys Ctrl+S
begin in counter
choose Magazzino > Articoli
do sell: FT
fill Causale: RIT
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 40
do issue

# Nothing was fetched, and nothing can come back.
do credit: 5
see Salvato
field Causale: RIT
do issue
do stock: 70
do fetch: 20
row 1: Della fattura 1, da ritirare 35 TAZ
keys Return
see Salvato
do issue
do stock: 50

# Three wet ones come back, and are credited: the others are still his.
do credit: 3
row 1: Torna dal cliente 20 TAZ
row 2: Ancora qui, da ritirare 15 TAZ
keys Return
see Salvato
field Causale: RESC
do issue
do stock: 53

# Two come back with a note, to be exchanged: he fetches them with the others.
do sell: DT
fill Causale: RESC
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 2
keys Ctrl+S
row 1: Della fattura 1, da cambiare TAZ
keys Return
press Salva così
see Salvato
see ancora da ritirare: 17
do stock: 55
# So they are where they come back with a note that brings him others.
do sell: DT
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 10
fill-cell 2 Articolo: TAZ
fill-cell 2 Quantità: -4
keys Ctrl+S
row 1: Della fattura 1, da ritirare 17 TAZ
keys Return
see Salvato
see ancora da ritirare: 11
do stock: 49

# The invoice had a wrong price: it is credited and written again. What he has fetched counts for the new one.
do show: Vendite > Documenti di vendita
open FT
keys Ctrl+D
fill Tipo: NC
keys Ctrl+S
row 1: Non torna: la fattura si rifà TAZ
row 2: Torna dal cliente
keys Return
see Salvato
do issue
do stock: 49

# Until it is written again, a draft of other goods can be deleted as ever.
do sell: FT
fill Causale: RIT
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
keys Ctrl+S
see Salvato
do show: Vendite > Documenti di vendita
open 231,80
close
press Elimina
press Elimina
not see 231,80
open FT
keys Ctrl+D
fill-cell 1 Quantità: 32
fill-cell 1 Prezzo: 20
keys Ctrl+S
see Salvato
see ancora da ritirare: 11
