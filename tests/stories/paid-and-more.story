# Ten boxes are paid and not fetched yet. What else the customer buys or gives back meanwhile doesn't make Norvo forget them.
today 26/03/2026
steps sell
    choose Archivi > Chiudi tutte le finestre
    choose Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: #
    fill Cliente: C00002
    fill-cell 1 Articolo: TAZ
steps day
    quit
    today #
    start again COUNTER
    choose Vendite > Documenti di vendita
begin in counter
choose Vendite > Documenti di vendita
do sell: FT
fill-cell 1 Quantità: 10
keys F9 Return Return Escape
see Confermato
do day: 31/03/2026
do sell: DT
fill-cell 1 Quantità: 1
keys Ctrl+S
open Altra merce
see Salvato
do sell: DT
fill-cell 1 Quantità: 10
keys Ctrl+S
row 2: Della fattura 1 TAZ (26/03/2026)
keys Escape
press Annulla
press Abbandona

# The credit note is for the first invoice. The goods of the second one are still here.
do sell: FT
fill-cell 1 Quantità: 10
keys Ctrl+S
open Altra merce
see Salvato
keys F9 Return Return Escape
see Confermato
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
open 26/03/2026
keys Ctrl+D
fill Tipo: NC
keys F9 Return Return Escape
see Confermato
do sell: DT
fill-cell 1 Quantità: 10
keys Ctrl+S
row 1: Della fattura 2 TAZ (31/03/2026)
