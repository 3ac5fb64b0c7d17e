# A customer takes more than he has ordered. The order gives what it has, at its price, and once: the others cost what they cost everybody.
today 31/03/2026
steps show
    choose Archivi > Chiudi tutte le finestre
    choose #
steps type
    do show: Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: #
    fill Cliente: C00002
    fill-cell 1 Articolo: MAC
steps order
    do show: Ordini > Ordini clienti
    keys Ctrl+N
    fill Cliente: C00002
    fill-cell 1 Articolo: MAC
    fill-cell 1 Quantità: 1
    fill-cell 1 Prezzo: 170
    keys F9 Return Escape
    see Confermato
begin in counter
choose Magazzino > Articoli
do order
do type: FT
fill-cell 1 Quantità: 3
keys Ctrl+S
row 1: Ordinata, da consegnare
keys Return
see Salvato
cell 1 Quantità: 1
cell 1 Prezzo: 170,00
cell 2 Quantità: 2
cell 2 Prezzo: 190,00
do show: Ordini > Ordini clienti
row 2: Evaso

# The ordered one is on trial already.
do type: DT
fill Causale: VIS
fill-cell 1 Quantità: 1
keys F9 Return Return Escape
see DdT
do order
do type: FT
fill-cell 1 Quantità: 2
keys Ctrl+S
row 1: In prova da lui, e ordinata
keys Return
see Da un altro deposito: 1 MAC
keys Return
see Salvato
cell 1 Quantità: 1
cell 1 Prezzo: 190,00
press Successivo
cell 1 Quantità: 1
cell 1 Prezzo: 170,00
