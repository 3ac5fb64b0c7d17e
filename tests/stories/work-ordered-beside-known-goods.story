# Six cups are on another desk's delivery note, and here they are others. Then the work gets its quantity: it is an order's, and once that is said nobody asks again.
today 31/03/2026
steps note
    choose Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: DT
    fill Cliente: C00002
    fill-cell 1 Articolo: TAZ
    fill-cell 1 Quantità: 6
    fill-cell 2 Articolo: POSA
steps order
    choose Archivi > Chiudi tutte le finestre
    choose Ordini > Ordini clienti
    keys Ctrl+N
    fill Cliente: C00002
    fill-cell 1 Articolo: #
    fill-cell 1 Quantità: 5
    keys F9 Return Escape
    see Confermato
begin in counter
do note
fill-cell 2 Quantità: 5
keys F9 Return Return Escape
see Da fatturare
do order: TAZ
do order: POSA
kill
start again COUNTER
do note
keys Ctrl+S
open Altra merce
see Manca la quantità
keys Escape
fill-cell 2 Quantità: 5
keys Ctrl+S
row 1: Ordinata, da consegnare Ordine 2 del 31/03/2026: 5 POSA
keys Return
see Salvato
