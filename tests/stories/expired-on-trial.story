# What a customer has on trial has expired there: he can't buy it, though nobody typed the lot that its delivery note names.
today 31/03/2026
screen 1366 768
steps show
    choose Archivi > Chiudi tutte le finestre
    choose #
steps four
    fill Cliente: C00002
    fill-cell 1 Articolo: CAF
    fill-cell 1 Quantità: 4
begin in stockroom
choose Magazzino > Movimenti di magazzino
keys Ctrl+N
fill Data: 05/03/2026
fill Causale: ACQ
fill-cell 1 Articolo: CAF
fill-cell 1 Quantità: 10
press Lotti…
type a1
keys Return
fill-cell 1 Scadenza: 20/03/2026
keys Ctrl+S
keys Ctrl+S
see Salvato
do show: Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: DT
fill Data: 10/03/2026
fill Causale: VIS
do four
press Lotti…
type a1
keys Return
keys Ctrl+S
see lotto A1
keys F9 Return Return Escape
see Confermato
do show: Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: FT
do four
keys Ctrl+S
row 1: In prova da lui
keys Return
see il lotto A1 è scaduto il 20/03/2026
