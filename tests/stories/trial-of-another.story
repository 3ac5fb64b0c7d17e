# A grinder that one customer tries at home isn't sold to another: his leaves the shelf, also when the invoice of the first was a slip, or is copied.
today 20/03/2026
steps close
    choose Archivi > Chiudi tutte le finestre
steps deposits
    do close
    choose Magazzino > Articoli
    open MAC
    press Depositi
steps invoice
    do close
    choose Vendite > Documenti di vendita
    open Da confermare
begin in counter
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: DT
fill Cliente: C00002
fill Causale: VIS
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 2
keys F9 Return Return Escape
see Confermato
keys Ctrl+D
fill Tipo: FT
fill-cell 1 Quantità: 1
keys Ctrl+S
see Salvato
press Modifica
fill Cliente: C00001
fill Cliente: C00002
keys Ctrl+S
see Salvato
do deposits
cell 1 Quantità: 4
cell 5 Quantità: 1
do invoice
press Modifica
fill Cliente: C00001
keys Ctrl+S
see Salvato
do deposits
cell 1 Quantità: 3
cell 5 Quantità: 2

# It was his after all.
do invoice
press Modifica
fill Cliente: C00002
keys Ctrl+S
keys Return
see Salvato
do deposits
cell 1 Quantità: 4
cell 5 Quantità: 1

# Another one buys the same.
do invoice
keys Ctrl+D
fill Cliente: C00001
keys Ctrl+S
see Salvato
do deposits
cell 1 Quantità: 3
cell 5 Quantità: 1
