# A customer waits for several orders. The latest opens its own rows to deliver, which are ticked, below those before it.
today 31/03/2026
screen 1366 768
steps order
    keys Ctrl+N
    fill Cliente: C00001
    fill-cell 1 Articolo: TAZ
    fill-cell 1 Quantità: #
    fill-cell 2 Articolo: ZUC
    fill-cell 2 Quantità: 1
steps confirm
    keys F9 Return Escape
    see Confermato
begin in counter
choose Ordini > Ordini clienti
do order: 1
do confirm
do order: 2
do confirm
do order: 3
do confirm
do order: 4
do confirm
do order: 5
fill-cell 3 Articolo: MAC
fill-cell 3 Quantità: 1
do confirm
keys F6
see Righe da evadere
see Macinacaffè
# Its title is the current row: the space bar leaves the whole order out.
keys Space Return
see Scegli almeno una riga
