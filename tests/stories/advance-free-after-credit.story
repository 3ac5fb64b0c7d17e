# An order was paid for in advance, and the invoice of its goods is credited whole. The customer takes fewer: the advance is free again, and comes off the next invoice, once.
today 31/03/2026
steps invoice
    choose Archivi > Chiudi tutte le finestre
    choose Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: FT
    fill Cliente: C00002
steps machines
    do invoice
    fill-cell 1 Articolo: MAC
    fill-cell 1 Quantità: #
    fill-cell 1 Prezzo: 100
    keys Ctrl+S
begin in counter
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 5
fill-cell 1 Prezzo: 100
keys F9 Return Escape
see Confermato
do invoice
fill-cell 1 Articolo: #
fill-cell 1 Descrizione: Acconto
fill-cell 1 Quantità: 1
fill-cell 1 Prezzo: 300
fill-cell 1 IVA: 22
keys F9 Return Return Return Escape
see L'acconto è segnato nell'ordine 1
do machines: 5
row 1: Ordinata
keys Return
see Salvato
field Totale: 244,00
keys F9 Return Return Escape
see Confermato

# As long as that invoice stands nothing is free.
do machines: 2
see Salvato
field Totale: 244,00
keys F9 Return Return Escape
see Confermato

choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
open FT 2
keys Ctrl+D
fill Tipo: NC
keys F9 Return Return Escape
see Confermato
do machines: 4
see L'acconto della fattura 1 del 31/03/2026 è ancora da scalare
press Sì
see Salvato
field Totale: 122,00
keys F9 Return Return Escape
see Confermato
do machines: 1
see Salvato
field Totale: 122,00
