# The discount of a whole order goes with its goods, also where they leave beside others: it is in their rows then.
today 12/03/2026
steps invoice for
    choose Archivi > Chiudi tutte le finestre
    choose Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: FT
    fill Cliente: #
    fill-cell 1 Articolo: POSA
    fill-cell 1 Quantità: 1
begin in counter
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00002
fill Sconto: 5
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 4
fill-cell 2 Articolo: TAZ
fill-cell 2 Quantità: 10
fill-cell 2 Sconto: 10
fill-cell 3 Articolo: ZUC
fill-cell 3 Quantità: 10
fill-cell 3 Sconto: =1
keys F9 Return Escape
see Confermato

# Typed: 40,00 of work, 190,00 less 5 %, 45,00 less 10 and 5 %, and 24,00, as was typed, less 5 %
do invoice for: C00002
fill-cell 2 Articolo: MAC
fill-cell 2 Quantità: 1
fill-cell 3 Articolo: TAZ
fill-cell 3 Quantità: 2
fill-cell 4 Articolo: ZUC
fill-cell 4 Quantità: 1
fill-cell 4 Prezzo: 24
keys Ctrl+S
row 1: Ordinata
keys Return
cell 2 Sconto: 5
cell 3 Sconto: 10+5
cell 4 Sconto: 5
field Merce: 281,77

# By the order's number: an amount off each piece comes off its price.
do invoice for: C00002
fill Da ordine n.: 1
cell 2 Sconto: 5
cell 3 Sconto: 10+5
cell 4 Prezzo: 25,00
cell 4 Sconto: 5
keys Escape
press Abbandona

# What the whole document has comes off all its goods: the person is asked.
do invoice for: C00002
fill Sconto: 3
fill Da ordine n.: 1
see L'ordine è diverso dal documento in: Sconto.
press Continua
cell 2 Sconto: 
