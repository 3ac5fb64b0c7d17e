# The order is typed after its goods have left or arrived, with a later date: they are asked about all the same.
today 05/06/2026
steps note of
    choose Archivi > Chiudi tutte le finestre
    choose Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: DT
    fill Cliente: C00002
    fill Data: #
    fill-cell 1 Articolo: MAC
    fill-cell 1 Quantità: 1
steps load of
    choose Archivi > Chiudi tutte le finestre
    choose Magazzino > Movimenti di magazzino
    keys Ctrl+N
    fill Causale: ACQ
    fill Cliente/fornitore: F00004
    fill Data: #
    fill-cell 1 Articolo: ZUC
    fill-cell 1 Quantità: 1
begin in counter
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 4
fill-cell 1 Prezzo: 170
fill-cell 2 Articolo: TAZ
fill-cell 2 Quantità: 10
fill-cell 2 Prezzo: 20
keys F9 Return Escape
see Confermato
do note of: 29/05/2026
keys Ctrl+S
row 1: Ordinata
keys Return
see Salvato
cell 1 Prezzo: 170,00

# Months before it they are others. Once that date turns out to be a slip, they are asked about.
do note of: 05/04/2026
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 1
keys Ctrl+S
see Salvato
press Modifica
fill Data: 05/06/2026
keys Ctrl+S
row 1: Ordinata
open Altra merce
see Salvato
cell 1 Prezzo: 22,50
press Modifica
fill Data: 04/06/2026
keys Ctrl+S
see Salvato

choose Archivi > Chiudi tutte le finestre
choose Ordini > Ordini a fornitori
keys Ctrl+N
fill Fornitore: F00004
fill-cell 1 Articolo: ZUC
fill-cell 1 Quantità: 20
fill-cell 1 Prezzo: 13
keys F9 Return Escape
see Confermato
do load of: 29/05/2026
keys Ctrl+S
row 1: Ordinata
keys Return
see Salvato
do load of: 05/04/2026
keys Ctrl+S
see Salvato
keys Escape
open 05/04/2026
press Modifica
fill Data: 05/06/2026
keys Ctrl+S
row 1: Ordinata
keys Return
see Salvato
