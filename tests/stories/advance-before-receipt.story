# A repair is paid in advance, and its rest on a fiscal receipt: the advance comes off there, too, and off the invoice of it.
today 31/03/2026
steps sell
    keys Ctrl+N
    fill Tipo: #
    fill Cliente: C00002
begin in receipts
choose Vendite > Documenti di vendita
do sell: FT
fill-cell 1 Articolo: #
fill-cell 1 Descrizione: Acconto riparazione
fill-cell 1 Quantità: 1
fill-cell 1 Prezzo: 50
fill-cell 1 IVA: 22
keys F9 Return Return Escape
see Confermato
do sell: RF
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 4
keys Ctrl+S
see L'acconto della fattura 1 del 31/03/2026 è ancora da scalare
press Sì
see Salvato
field Totale: 48,80
keys F9 Return Return Escape
see Confermato
keys Ctrl+D
fill Tipo: FT
keys Ctrl+S
row 1: Della ricevuta
keys Return
see Salvato
field Totale: 48,80
