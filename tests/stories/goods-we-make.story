# A firm that makes its goods loads them as it does what it buys, without a supplier: they count in the average cost. A correction of the stock doesn't.
steps load
    choose Magazzino > Movimenti di magazzino
    keys Ctrl+N
    fill Causale: #
    fill-cell 1 Articolo: TAZ
    fill-cell 1 Quantità: 70
    fill-cell 1 Valore unitario: 11
    keys Ctrl+S
    see Salvato
    choose Archivi > Chiudi tutte le finestre
    choose Magazzino > Articoli
    open TAZ
    press Progressivi
today 31/03/2026
begin in counter
do load: ACQ
field Costo medio: 10,00
choose Archivi > Chiudi tutte le finestre
do load: RETC
field Costo medio: 10,00
