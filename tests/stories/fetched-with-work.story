# Cups are paid with their assembly, and fetched with a note that names both: it is saved as one that brings the invoice's goods.
today 31/03/2026
steps sell
    choose Archivi > Chiudi tutte le finestre
    choose Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: #
    fill Cliente: C00002
    fill-cell 1 Articolo: TAZ
    fill-cell 1 Quantità: 5
begin in counter
choose Vendite > Documenti di vendita
do sell: FT
fill-cell 2 Articolo: #
fill-cell 2 Descrizione: Montaggio
fill-cell 2 Quantità: 1
fill-cell 2 Prezzo: 50
fill-cell 3 Articolo: #
fill-cell 3 Descrizione: Libretto
fill-cell 3 Quantità: 1
keys F9 Return Return Escape
see Confermato
do sell: DT
fill-cell 2 Articolo: #
fill-cell 2 Descrizione: Montaggio
fill-cell 2 Quantità: 1
fill-cell 2 Prezzo: 50
fill-cell 3 Articolo: #
fill-cell 3 Descrizione: Libretto
fill-cell 3 Quantità: 1
keys Ctrl+S
row 1: Della fattura 1 TAZ (31/03/2026)
keys Return
see Salvato
field Causale:
