# Three were sold at 190,00, and 10,00 of each was credited later. Whoever comes back with one gets 180,00 for it, not what the invoice says.
today 20/03/2026
steps copy invoice
    choose Archivi > Chiudi tutte le finestre
    choose Vendite > Documenti di vendita
    open FT 1
    keys Ctrl+D
    fill Tipo: NC
begin in counter
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: FT
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 3
keys F9 Return Return Escape
see Confermato
do copy invoice
fill-cell 1 Prezzo: 10
keys F9
press Solo il prezzo
keys Return Return Escape
see Confermato

do copy invoice
fill-cell 1 Quantità: 1
keys Ctrl+S
see ha già abbassato il prezzo a 180,00, e qui è 190,00
keys Return
not see Salvato
fill-cell 1 Prezzo: 180
keys Ctrl+S
press Torna la merce
see Salvato
