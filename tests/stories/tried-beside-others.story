# A customer keeps the machine that he has on trial, and takes other goods along. Norvo writes the two documents that this needs; he may have ordered the machine, too.
today 31/03/2026
screen 1366 768
steps show
    choose Archivi > Chiudi tutte le finestre
    choose #
steps document
    do show: Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: #
    fill Cliente: C00002
steps stock
    do show: Magazzino > Articoli
    open MAC
    press Depositi
steps try
    do document: DT
    fill Causale: VIS
    fill-cell 1 Articolo: MAC
    fill-cell 1 Quantità: 1
    keys F9 Return Return Escape
    see DdT
begin in counter
choose Vendite > Documenti di vendita
do try

# One of the three that he buys is at his place already.
do document: FT
fill Pagamento: BB30FM
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 3
fill-cell 2 Articolo: TAZ
fill-cell 2 Quantità: 6
keys Ctrl+S
row 1: In prova da lui MAC, nel deposito 05
row 2: Altra merce, dal magazzino
keys Return
see Da un altro deposito: 1 MAC. Norvo ne fa un documento a parte
keys Return
see Salvato
cell 1 Quantità: 2
cell 2 Articolo: TAZ
press Successivo
cell 1 Quantità: 1
field Pagamento: BB30FM
cell 1 Prezzo: 190,00
do stock
cell 1 Quantità: 3
cell 5 Quantità:

# He has ordered it at a price of its own.
do try
do show: Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
fill-cell 1 Prezzo: 170
keys F9 Return Escape
see Confermato
do document: FT
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 6
fill-cell 2 Articolo: MAC
fill-cell 2 Quantità: 1
keys Ctrl+S
row 1: In prova da lui, e ordinata Ordine 1 del 31/03/2026: MAC
row 2: Ordinata, da consegnare
row 3: In prova da lui, non ordinata
keys Return
keys Return
see Salvato
press Successivo
cell 1 Articolo: MAC
cell 1 Prezzo: 170,00
do show: Ordini > Ordini clienti
row 2: Evaso
do stock
cell 1 Quantità: 2
cell 5 Quantità:
