# A deposit is paid at the counter, and its order is typed in the evening: whoever confirms that is asked whether the invoice is its advance, once.
today 30/04/2026
steps order
    choose Archivi > Chiudi tutte le finestre
    choose Ordini > Ordini clienti
    keys Ctrl+N
    fill Cliente: C00002
    fill-cell 1 Articolo: MAC
    fill-cell 1 Quantità: #
    keys F9 Return
begin in counter
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: FT
fill Cliente: C00002
fill-cell 1 Articolo: #
fill-cell 1 Descrizione: Caparra
fill-cell 1 Quantità: 1
fill-cell 1 Prezzo: 285
fill-cell 1 IVA: 22
keys F9 Return Return Escape
see Confermato
do order: 5
see La fattura di acconto 1 del 30/04/2026 è per quest'ordine?
picture advance-before-order
keys Return Escape
see Confermato
keys F6 Return
fill Tipo: FT
field Totale: 811,30
keys Escape
press Abbandona
do order: 4
keys Escape
see Confermato
