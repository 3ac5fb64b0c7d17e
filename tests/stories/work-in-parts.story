# Work is invoiced as it goes on, by its amount: what is left stays in the order, at the price that is left.
today 31/03/2026
steps close
    choose Archivi > Chiudi tutte le finestre
steps orders
    do close
    choose Ordini > Ordini clienti
steps documents
    do close
    choose Vendite > Documenti di vendita
steps invoice
    do orders
    open Gabbiano
    press Evadi…
    press Evadi
    fill Tipo: FT
begin in counter
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: POSA
fill-cell 1 Quantità: 1
fill-cell 1 Prezzo: 100000
keys F9 Return Escape
see Confermato
do invoice
fill-cell 1 Prezzo: 33333,33
keys Ctrl+S
see È tutto, o una parte?
press È una parte
see Salvat
keys F9 Return Return Escape

# Typed by hand, and corrected before it is confirmed.
do documents
keys Ctrl+N
fill Tipo: FT
fill Cliente: C00002
fill-cell 1 Articolo: POSA
fill-cell 1 Quantità: 1
fill-cell 1 Prezzo: 50000
keys Ctrl+S
row 1: Ordinata
keys Return
see restano da fatturare 66.666,67, e qui sono 50.000
keys Return
see Salvat
press Modifica
fill-cell 1 Prezzo: 20000
keys Ctrl+S
see Salvat
cell 1 Importo: 20.000,00
do invoice
cell 1 Prezzo: 46.666,67
keys Escape
press Abbandona
do documents
press Elimina
press Elimina
do invoice
cell 1 Prezzo: 66.666,67
keys Escape
press Abbandona

# The first one is copied for the next part. The last one was agreed lower: it is all.
do documents
open Gabbiano
keys Ctrl+D Ctrl+S
row 1: Ordinata
keys Return
see Salvat
cell 1 Prezzo: 33.333,33
do invoice
cell 1 Prezzo: 33.333,34
fill-cell 1 Prezzo: 33000
keys Ctrl+S
press È tutto
see Salvat
do orders
row 2: Evaso
not see Evaso in parte
