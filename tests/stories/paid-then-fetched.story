# A bar buys a box on Thursday, by invoice, and another one on Tuesday, by delivery note. Whoever types on with Return sells the second one, too.
today 26/03/2026
steps show
    choose Archivi > Chiudi tutte le finestre
    choose #
steps sell
    do show: Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: #
    fill Cliente: C00002
    fill-cell 1 Articolo: TAZ
steps day
    quit
    today #
    start again COUNTER
    choose Magazzino > Articoli
begin in counter
choose Magazzino > Articoli
do sell: FT
fill-cell 1 Quantità: 1
keys F9 Return Return Escape
see Confermato
do day: 31/03/2026
do sell: DT
fill-cell 1 Quantità: 1
keys Ctrl+S
row 1: Altra merce, dal magazzino
row 2: Della fattura 1 TAZ (26/03/2026)
keys Return
see Salvato
press Cliente
field Da fatturare: Sì
do show: Magazzino > Articoli
open TAZ
press Depositi
cell 1 Quantità: 68
