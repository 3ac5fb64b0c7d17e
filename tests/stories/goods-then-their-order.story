# Goods are typed on a delivery note, then the order that they belong to is named: they leave once.
today 31/03/2026
begin in stockroom
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 4
fill-cell 1 Prezzo: 170
fill-cell 2 Articolo: TAZ
fill-cell 2 Quantità: 50
fill-cell 2 Sconto: 10
fill-cell 3 Articolo: MAC
fill-cell 3 Quantità: 2
press Spese e acconti
fill Trasporto: 30
keys F9 Return Escape
see Confermato
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Cliente: C00002
fill Tipo: DT
fill-cell 1 Articolo: TAZ
fill-cell 1 U.m.: CF
fill-cell 1 Quantità: 2
fill-cell 2 Articolo: TAZ
fill-cell 2 Quantità: 26
fill-cell 2 Prezzo: 18
fill-cell 3 Articolo: MAC
fill-cell 3 Quantità: 6
fill-cell 3 Sconto: 5
fill Da ordine n.: 1
see Hai già scritto MAC, TAZ senza ordine
keys Return
cell 1 Prezzo: 270,00
cell 1 Sconto: 10
cell 2 Prezzo: 18,00
cell 2 Sconto:
cell 3 Prezzo: 170,00
cell 3 Sconto: 5
cell 4 Quantità: 2
cell 4 Prezzo: 190,00
field Merce: 1.961,00
field Spese: 30,00
keys F9 Return Return Escape
choose Archivi > Chiudi tutte le finestre
choose Ordini > Ordini clienti
row 2: Evaso
# Whoever leaves the transport out isn't charged it by the next order.
steps order
    choose Ordini > Ordini clienti
    keys Ctrl+N
    fill Cliente: C00002
    fill-cell 1 Articolo: MAC
    fill-cell 1 Quantità: #
    press Spese e acconti
    fill Trasporto: 30
    keys F9 Return Escape
    choose Archivi > Chiudi tutte le finestre
choose Archivi > Chiudi tutte le finestre
do order: 1
do order: 2
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Cliente: C00002
fill Tipo: FT
fill Da ordine n.: 2
press Spese e acconti
fill Trasporto: 0
press Righe
fill Da ordine n.: 3
see Trasporto
keys Return
field Merce: 570,00
field Spese:
