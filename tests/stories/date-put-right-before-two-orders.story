# A note has two articles, and a date of two months ago by a slip. Once it is put right two orders may await them, typed some days later: both are asked about.
today 15/06/2026
steps order of
    choose Archivi > Chiudi tutte le finestre
    choose Ordini > Ordini clienti
    keys Ctrl+N
    fill Cliente: C00002
    fill-cell 1 Articolo: #
    fill-cell 1 Quantità: 4
    fill-cell 1 Prezzo: 17
    keys F9 Return Escape
    see Confermato
begin in counter
choose Ordini > Ordini clienti
do order of: MAC
do order of: TAZ
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: DT
fill Cliente: C00002
fill Data: 05/04/2026
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
fill-cell 2 Articolo: TAZ
fill-cell 2 Quantità: 6
keys Ctrl+S
see Salvato
press Modifica
fill Data: 05/06/2026
keys Ctrl+S
row 1: Ordinata, da consegnare Ordine 1
keys Return
row 1: Ordinata, da consegnare Ordine 2
keys Return
see Salvato
cell 1 Prezzo: 17,00
cell 2 Quantità: 4
cell 2 Prezzo: 17,00
cell 3 Quantità: 2
cell 3 Prezzo: 22,50
