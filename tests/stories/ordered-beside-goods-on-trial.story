# One of two articles is ordered, and he has the other one on trial: who delivers the order is asked about that, too.
today 31/03/2026
steps show
    choose Archivi > Chiudi tutte le finestre
    choose #
begin in counter
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: DT
fill Cliente: C00002
fill Causale: VIS
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
keys F9 Return Return Escape
see Confermato
do show: Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 24
fill-cell 1 Sconto: 10
keys F9 Return Escape
see Confermato
do show: Vendite > Documenti di vendita
keys Ctrl+N
fill Cliente: C00002
fill Tipo: FT
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
fill-cell 2 Articolo: TAZ
fill-cell 2 U.m.: CF
fill-cell 2 Quantità: 2
keys Ctrl+S
row 1: Ordinata TAZ
row 2: In prova da lui MAC
keys Return
row 1: In prova da lui MAC
rows 2
keys Return
see Da un altro deposito: 1 MAC. Norvo ne fa un documento a parte
keys Return
see Salvato
cell 1 Articolo: TAZ
cell 1 Sconto: 10
