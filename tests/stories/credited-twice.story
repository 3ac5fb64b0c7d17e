# What came back once isn't proposed again by another copy of its invoice.
today 31/03/2026
begin in counter
choose Vendite > Documenti di vendita
steps copy to
    choose Archivi > Chiudi tutte le finestre
    choose Vendite > Documenti di vendita
    open FT 1
    keys Ctrl+D
    fill Tipo: #
steps issue
    keys F9 Return Return Escape
    see Confermato
keys Ctrl+N
fill Tipo: FT
fill Cliente: C00002
fill Data: 10/03/2026
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 6
fill-cell 2 Articolo: #
fill-cell 2 Descrizione: Blu
fill-cell 3 Articolo: MAC
fill-cell 3 Quantità: 1
fill-cell 4 Articolo: #
fill-cell 4 Descrizione: Posa
fill-cell 4 Quantità: 1
fill-cell 4 Prezzo: 50
fill-cell 4 IVA: 22
fill-cell 5 Articolo: #
fill-cell 5 Descrizione: Buono
fill-cell 5 Quantità: -1
fill-cell 5 Prezzo: 10
fill-cell 5 IVA: 22
do issue
do copy to: NC
to-cell 3 Articolo
keys Ctrl+E
fill-cell 1 Quantità: 2
do issue
do copy to: NC
see Ciò che è già stato accreditato
cell 1 Quantità: 4
cell 3 Quantità: 1
cell 4 Articolo:
picture credited-twice
fill Tipo: FT
cell 1 Quantità: 6
cell 4 Descrizione: Posa
cell 5 Descrizione: Buono
fill Tipo: NC
cell 1 Quantità: 4
to-cell 3 Articolo
keys Ctrl+E
do issue
# The cups are all back now, with what was written below them.
do copy to: NC
cell 1 Articolo: MAC
fill Tipo: FT
cell 1 Articolo: TAZ
cell 2 Descrizione: Blu
cell 3 Articolo: MAC
fill Tipo: NC
do issue
do copy to: NC
cell 1 Articolo:
picture credited-whole
