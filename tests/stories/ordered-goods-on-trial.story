# Ordered goods go out on trial and are kept: whichever way they are invoiced, what was agreed and paid for the order counts, and once.
today 31/03/2026
steps show
    choose Archivi > Chiudi tutte le finestre
    choose #
steps sell
    do show: Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: FT
    fill Cliente: C00002
    fill-cell 1 Articolo: MAC
    fill-cell 1 Quantità: #
steps lend
    do show: Ordini > Ordini clienti
    keys Ctrl+N
    fill Cliente: C00002
    fill-cell 1 Articolo: MAC
    fill-cell 1 Quantità: 2
    fill-cell 1 Prezzo: 170
    press Spese e acconti
    fill Caparra: 300
    press Righe
    keys F9 Return Escape
    see Confermato
    keys F6
    press Evadi
    fill Tipo: DT
    fill Causale: VIS
    keys F9 Return Return Escape
    see Confermato
    not see Da scalare o rimborsare
begin in counter
choose Ordini > Ordini clienti
do lend
# He keeps one, and then the other.
keys Ctrl+D
fill Tipo: FT
fill-cell 1 Quantità: 1
press Spese e acconti
field Caparra: 207,40
keys F9 Return Return Escape
see Confermato
do sell: 1
keys Ctrl+S
row 1: In prova da lui MAC
keys Return
see Salvato
cell 1 Prezzo: 170,00
press Spese e acconti
field Caparra: 92,60
keys F9 Return Return Escape
see Confermato

# So does a price that was agreed on the note alone.
do show: Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: DT
fill Cliente: C00002
fill Causale: VIS
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
fill-cell 1 Prezzo: 150
fill Sconto: 5
keys F9 Return Return Escape
see Confermato
do sell: 1
keys Ctrl+S
row 1: In prova da lui MAC
keys Return
see Salvato
cell 1 Prezzo: 150,00
field Merce: 142,50

# What another customer buys takes nothing of it.
do lend
keys Ctrl+D
fill Tipo: FT
press Spese e acconti
field Caparra: 300,00
press Righe
fill Cliente: C00001
press Spese e acconti
field Caparra:
press Righe
fill Cliente: C00002
press Spese e acconti
field Caparra: 300,00
