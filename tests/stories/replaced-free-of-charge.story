# What was sold died, and another one is given for it: the question says that the invoice's own goods are still to be fetched, and so the new one is another.
today 31/03/2026
steps new
    choose Archivi > Chiudi tutte le finestre
    choose Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: #
    fill Cliente: C00002
begin in counter
choose Vendite > Documenti di vendita
do new: FT
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 4
keys F9 Return Return Escape
see Confermato
do new: DT
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
fill-cell 1 Prezzo: 0
keys Ctrl+S
row 1: Della fattura 1, da ritirare
picture replaced-free-of-charge
open Altra merce
see Salvat
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Articoli
open MAC
field Giacenza: 1
