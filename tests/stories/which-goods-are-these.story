# Of an article that is typed for a customer he has one in a delivery note, one in an order and one on trial. Norvo asks once which it is, and takes no other.
today 31/03/2026
screen 1366 768
steps show
    choose Archivi > Chiudi tutte le finestre
    choose #
steps deliver
    do show: Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: DT
    fill Cliente: C00002
    fill Causale: #
    fill-cell 1 Articolo: MAC
    fill-cell 1 Quantità: 1
    keys F9 Return Return Escape
    see DdT
steps invoice
    do show: Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: FT
    fill Cliente: C00002
    fill-cell 1 Articolo: MAC
    fill-cell 1 Quantità: 1
    keys Ctrl+S
steps stock
    do show: Magazzino > Articoli
    open MAC
    press Depositi
begin in counter
choose Vendite > Documenti di vendita
do deliver: VEN
do deliver: VIS
do show: Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
fill-cell 1 Prezzo: 170
keys F9 Return Escape
see Confermato

do invoice
rows 5
row 1: Del DdT 1, da fatturare MAC
row 2: In prova da lui, e ordinata Ordine 1 del 31/03/2026: MAC
row 3: Ordinata, da consegnare Ordine 1 del 31/03/2026: MAC
row 4: In prova da lui, non ordinata MAC, nel deposito 05
row 5: Altra merce, dal magazzino
picture which-goods
# Who thinks better of it is back on the card.
keys Escape
not see Salvato

# The one that he has was ordered since: the order is delivered, and the shelf stays full.
keys Ctrl+S
open In prova da lui, e ordinata
see Salvato
cell 1 Prezzo: 170,00
do show: Ordini > Ordini clienti
row 2: Evaso
do stock
cell 1 Quantità: 4
cell 5 Quantità:

# Who has said that it is another isn't asked again after a later question.
do show: Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: FT
fill Cliente: C00002
fill Data: 10/01/2027
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
keys Ctrl+S
rows 2
open Altra merce
see 2027
keys Return
not see Quale merce?
fill Data: 31/03/2026
keys Ctrl+S
see Salvato
