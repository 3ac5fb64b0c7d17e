# A pro forma's invoice has the deposits that its orders can't tell any more, and leaves those that another invoice will deduct.
today 12/03/2026
begin in counter
choose Vendite > Documenti di vendita
steps orders
    choose Archivi > Chiudi tutte le finestre
    choose Ordini > Ordini clienti
    keys Ctrl+N
    fill Cliente: C00002
steps sales
    choose Archivi > Chiudi tutte le finestre
    choose Vendite > Documenti di vendita
steps of order
    do sales
    keys Ctrl+N
    fill Tipo: #
    fill Cliente: C00002
    fill Da ordine n.: 1
    keys Return
steps save
    keys Ctrl+S
    see Salvato
steps copy
    do sales
    open PF
    keys Ctrl+D
    fill Tipo: FT
    press Spese e acconti
do orders
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 4
keys F9 Return Escape
do orders
fill-cell 1 Articolo: ZUC
fill-cell 1 Quantità: 10
press Spese e acconti
fill Caparra: 40
keys F9 Return Escape
do of order: PF
press Righe
fill Da ordine n.: 2
do save
# The second order is deleted: its deposit stands in the pro forma alone.
choose Archivi > Chiudi tutte le finestre
choose Ordini > Ordini clienti
open 286
close
press Elimina
press Elimina
do copy
field Caparra: 40,00
see se un'altra fattura l'ha già detratta, toglila
