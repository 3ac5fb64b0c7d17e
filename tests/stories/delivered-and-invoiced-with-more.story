# Goods of two delivery notes and the hours of a repair wait for the month's invoice. Whoever types an invoice of any of them, with more on it, is asked once; a service that all notes share is no question.
today 31/03/2026
steps show
    choose Archivi > Chiudi tutte le finestre
    choose #
steps sell
    do show: Vendite > Documenti di vendita
    keys Ctrl+N
    fill Cliente: C00002
    fill Tipo: #
steps deliver
    do sell: DT
    fill-cell 1 Articolo: #
    fill-cell 1 Quantità: 1
    fill-cell 2 Articolo: POSA
    fill-cell 2 Quantità: 1
    keys F9 Return Return Escape
    see Da fatturare
begin in counter
choose Magazzino > Movimenti di magazzino
do deliver: MAC
do deliver: TAZ

do sell: FT
fill-cell 1 Articolo: POSA
fill-cell 1 Quantità: 2
keys Ctrl+S
see Salvato

do sell: FT
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
fill-cell 2 Articolo: TAZ
fill-cell 2 Quantità: 1
fill-cell 3 Articolo: POSA
fill-cell 3 Quantità: 2
keys Ctrl+S
rows 2
row 1: Di DdT da fatturare DdT 1, 2: MAC, TAZ
keys Return
see I DdT 1, 2 sono ancora da fatturare
keys Return
keys Ctrl+S
open Altra merce
see Salvato
# The next invoice of such goods is no question again.
do sell: FT
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
keys Ctrl+S
see Salvato

# His machine goes back with two hours. Another one is sold to him meanwhile, and then the hours.
do show: Magazzino > Movimenti di magazzino
keys Ctrl+N
fill Causale: TERE
fill Cliente/fornitore: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
keys Ctrl+S
see Salvato
do sell: DT
fill Causale: TERU
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
fill-cell 2 Articolo: POSA
fill-cell 2 Quantità: 2
keys F9 Return Return Escape
see Da fatturare
do sell: FT
fill-cell 1 Articolo: POSA
fill-cell 1 Quantità: 2
keys Ctrl+S
row 1: Del DdT 3, da fatturare POSA
keys Escape Escape
press Abbandona

# A note that is still a draft has moved its goods, too.
do sell: DT
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 1
keys Ctrl+S
open Altra merce
see Salvato
do sell: FT
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 1
keys Ctrl+S
row 1: Di un DdT da confermare TAZ
keys Return
see È già tutto nel DdT da confermare del 31/03/2026
