# A customer is exempt from VAT by now. What he was invoiced with it comes back with it, or he would lose the VAT.
today 20/03/2026
steps new
    keys Ctrl+N
    fill Tipo: #
    fill Cliente: C00002
    fill-cell 1 Articolo: MAC
begin in counter
choose Vendite > Documenti di vendita
do new: FT
fill-cell 1 Quantità: 3
fill-cell 2 Articolo: MAC
fill-cell 2 Quantità: 1
fill-cell 2 IVA: 10
keys F9 Return Return Escape
see Confermato
choose Archivi > Chiudi tutte le finestre
choose Archivi > Clienti e fornitori
open Hotel Gabbiano
press Modifica
press Condizioni
fill Aliquota IVA: N3.1
keys Ctrl+S
see Salvat
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
open Hotel Gabbiano
keys Ctrl+D
fill Tipo: NC
cell 1 IVA: 22
cell 2 IVA: 10
fill Tipo: FT
fill Tipo: NC
cell 1 IVA: 22
cell 2 IVA: 10
keys Escape
press Abbandona

# So it does where the invoice isn't copied, whichever is typed first, and after a slip
do new: FT
fill-cell 1 Quantità: 1
fill-cell 1 Prezzo: 100
cell 1 IVA: N3.1
fill-cell 1 Quantità: -1
cell 1 IVA: 10
fill-cell 1 Quantità: 1
cell 1 IVA: N3.1
fill Tipo: NC
cell 1 IVA: 10
fill Cliente: C00002
cell 1 IVA: 10
keys Escape
press Abbandona

# What he buys again is exempt
keys Ctrl+D
cell 1 IVA: 22
keys Ctrl+S
see IVA
picture renewed-vat
keys Return
cell 1 IVA: N3.1
cell 2 IVA: 10
keys Ctrl+S
see Salvato
