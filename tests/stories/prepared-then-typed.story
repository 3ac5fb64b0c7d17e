# A colleague has prepared an order's delivery note, which nobody has confirmed yet. Whoever types its goods once more, on a note or an invoice, is asked first.
today 31/03/2026
screen 1366 768
steps type
    choose Archivi > Chiudi tutte le finestre
    choose Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: #
    fill Cliente: C00002
    fill-cell 1 Articolo: MAC
    fill-cell 1 Quantità: 2
begin in counter
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 2
fill-cell 1 Prezzo: 170
keys F9 Return Escape
see Confermato
keys F6
press Evadi
fill Tipo: DT
keys Ctrl+S
see Salvat

do type: DT
keys Ctrl+S
row 1: Di un DdT da confermare MAC (31/03/2026)
row 2: Altra merce, dal magazzino
keys Return
see È già tutto nel DdT da confermare del 31/03/2026
keys Return
keys Escape
press Abbandona

# What else he takes along is sold.
do type: FT
fill-cell 2 Articolo: TAZ
fill-cell 2 Quantità: 6
keys Ctrl+S
keys Return
see si conferma là
keys Return
see Salvat
cell 1 Articolo: TAZ
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Articoli
open MAC
press Depositi
cell 1 Quantità: 4
