# A price that was too high is credited without its goods: they stay with the customer, and out of stock.
today 20/03/2026
steps stock
    choose Archivi > Chiudi tutte le finestre
    choose Magazzino > Articoli
    open TAZ
    field Giacenza: #
    choose Archivi > Chiudi tutte le finestre
    choose Vendite > Documenti di vendita
begin in counter
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Cliente: C00002
fill Data: 19/03/2026
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 10
keys F9 Return Return Escape
see Confermato
keys Ctrl+D
fill Tipo: NC
fill-cell 1 Prezzo: 0,50
keys F9
see TAZ: accrediti 0,50 al posto di 22,50. Torna anche la merce?
picture credited-price
keys Return Return Return Escape
see Confermato
do stock: 60

# Typed afresh, for goods that come back damaged; who confirms isn't asked again
keys Ctrl+N
fill Tipo: NC
fill Cliente: C00002
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 2
fill-cell 1 Prezzo: 10
keys Ctrl+S
see Torna anche la merce?
picture returned-at-less
keys Return
see Salvato
keys F9 Return Return Escape
see Confermato
do stock: 62

# Beside other goods that come back the price needs a credit note of its own. At the full price nobody is asked.
keys Ctrl+N
fill Tipo: NC
fill Cliente: C00002
fill-cell 1 Articolo: ZUC
fill-cell 1 Quantità: 1
fill-cell 2 Articolo: TAZ
fill-cell 2 Quantità: 3
fill-cell 2 Prezzo: 0,50
keys Ctrl+S
see scrivila in un'altra nota di credito senza causale
picture credited-price-beside-goods
keys Return
fill-cell 2 Prezzo: 22,50
keys Ctrl+S
see Salvato
do stock: 65

# What was sold at another price than today's comes back at that.
steps type
    keys Ctrl+N
    fill Tipo: #
    fill Cliente: C00001
    fill-cell 1 Articolo: MAC
    fill-cell 1 Quantità: 1
    fill-cell 1 Prezzo: 180
do type: DT
fill Data: 10/03/2026
keys Ctrl+S
see Salvato
keys Escape
do type: NC
keys Ctrl+S
see Salvato

# So is a discount that was forgotten: 10 % of the price.
keys Escape
do type: NC
fill-cell 1 Sconto: 90
keys Ctrl+S
see MAC: accrediti 18,00 al posto di 180,00. Torna anche la merce?
press Torna la merce
press Salva così
see Salvato

# A credit note keeps to its invoice, whatever was sold with a discount since. What comes back beside other
# goods has the last price, also on the copy of an earlier invoice.
steps sell
    keys Escape Ctrl+N
    fill Tipo: FT
    fill Cliente: C00001
    fill-cell 1 Articolo: MAC
    fill-cell 1 Quantità: 1
do sell
keys Ctrl+S
open Altra merce
see Salvato
keys F9 Return Return Escape
see Confermato
do sell
fill Sconto: 10
keys Ctrl+S
see Salvato
keys Escape
open 231,80
keys Ctrl+D
fill-cell 2 Articolo: MAC
fill-cell 2 Quantità: -1
cell 2 Prezzo: 171,00
to-cell 2 Articolo
keys Ctrl+E
fill Tipo: NC
fill Sconto: 5
field Imponibile: 180,50
keys Ctrl+S
see MAC: accrediti 180,50 al posto di 190,00. Torna anche la merce?
press Torna la merce
see Salvato
press Modifica
fill Sconto:
field Imponibile: 190,00
cell 1 Prezzo: 190,00
keys Ctrl+S
see Salvato
press Modifica
fill-cell 1 Prezzo: 191
fill-cell 1 Prezzo: 190
keys Ctrl+S
see Salvato
