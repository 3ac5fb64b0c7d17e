# An invoice made of a pro forma has the goods and the deposit that its order has left: another document took the rest.
today 12/03/2026
begin in counter
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 2
fill-cell 2 Articolo: ZUC
fill-cell 2 Quantità: 5
press Spese e acconti
fill Caparra: 520
keys F9 Return Escape
steps new
    choose Archivi > Chiudi tutte le finestre
    choose Vendite > Documenti di vendita
steps from order
    keys Ctrl+N
    fill Tipo: #
    fill Cliente: C00002
    fill Da ordine n.: 1
    keys Return
do new
do from order: PF
keys Ctrl+S
see Salvato
do from order: DT
fill-cell 2 Quantità: 1
keys Ctrl+S
see Salvato
do new
open PF
keys Ctrl+D
fill Tipo: FT
see Dell'ordine 1 c'è solo la merce ancora da consegnare
cell 1 Articolo: ZUC
cell 1 Quantità: 4
field Totale: 114,40
press Spese e acconti
field Caparra: 27,80
keys Ctrl+S
see Salvato
# The pro forma itself becomes an invoice: its order is done.
do new
open PF
press Modifica
fill Tipo: FT
see non attende più questa merce: qui si vende in più
cell 1 Quantità: 2
cell 2 Quantità: 5
press Spese e acconti
field Caparra:
keys Ctrl+S
open Altra merce
see Salvato
# Cash on delivery that was typed there is collected once.
choose Archivi > Chiudi tutte le finestre
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 2
keys F9 Return Escape
steps from second order
    do new
    keys Ctrl+N
    fill Tipo: #
    fill Cliente: C00002
    fill Da ordine n.: 2
    keys Return
do from second order: PF
press Spese e acconti
fill Contrassegno: 50
keys Ctrl+S
see Salvato
do from second order: DT
fill-cell 1 Quantità: 1
press Spese e acconti
fill Contrassegno: 30
keys Ctrl+S
see Salvato
do new
open PF
keys Ctrl+D
fill Tipo: FT
see Del contrassegno c'è solo quanto altri documenti non incassano
not see caparra
press OK
press Spese e acconti
field Contrassegno: 20,00
