# The price of goods with lots was too high. They stay with their customer, so nobody looks for the lots; who has them back says which.
today 20/03/2026
steps new
    choose Archivi > Chiudi tutte le finestre
    choose Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: #
    fill Cliente: C00002
    fill-cell 1 Articolo: CAF
    fill-cell 1 Quantità: 10
steps lot
    press Lotti…
    type a1
    keys Return Ctrl+S
steps left
    choose Archivi > Chiudi tutte le finestre
    choose Magazzino > Articoli
    open CAF
    field Giacenza: #
begin in stockroom
choose Magazzino > Articoli
open CAF
press Modifica
fill Conto vendite: 40.01.001
keys Ctrl+S
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Movimenti di magazzino
keys Ctrl+N
fill Data: 05/03/2026
fill Causale: ACQ
fill-cell 1 Articolo: CAF
fill-cell 1 Quantità: 15
press Lotti…
type a1
keys Return
fill-cell 1 Scadenza: 30/06/2026
keys Ctrl+S
keys Ctrl+S
see Salvat
do new: FT
do lot
keys F9 Return Return Escape
see Confermato

do new: NC
fill-cell 1 Prezzo: 1
keys Ctrl+S
see CAF: accrediti 1,00 al posto di 18,00. Torna anche la merce?
press Solo il prezzo
see Salvato
do left: 5

# They come back, damaged: one answer is enough.
do new: NC
fill-cell 1 Prezzo: 2
keys Ctrl+S
press Torna la merce
see I lotti non corrispondono alla quantità
do lot
keys Ctrl+S
see Salvato
do left: 15
