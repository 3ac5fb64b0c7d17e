# A customer abroad reads our VAT number as his tax office wants it, with the letters of its country; one here as ever.
today 31/03/2026
steps invoice
    keys Ctrl+N
    fill Tipo: FT
    fill Cliente: #
    fill-cell 1 Articolo: MAC
    fill-cell 1 Quantità: 1
begin in european
choose Vendite > Documenti di vendita
do invoice: C00002
keys F9 Return Return
printed P. IVA e cod. fiscale 09142700351
keys Escape
do invoice: C00007
fill-cell 1 IVA: N3.2
keys F9 Return Return
printed P. IVA IT09142700351 · Cod. fiscale 09142700351
