# A hotel orders machines, and one of two orders gets an invoice for 30 % in advance. Whoever invoices it is asked for its order; so it comes off whatever delivers that.
today 30/04/2026
begin in counter
steps order
    choose Ordini > Ordini clienti
    keys Ctrl+N
    fill Cliente: C00002
    fill Data: 03/04/2026
    fill-cell 1 Articolo: MAC
    fill-cell 1 Quantità: #
    keys F9 Return Escape
    see Confermato
    choose Archivi > Chiudi tutte le finestre
steps new invoice
    choose Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: FT
    fill Data: 03/04/2026
    fill Cliente: C00002
steps words
    fill-cell 1 Descrizione: #
    fill-cell 1 Quantità: 1
    fill-cell 1 Prezzo: 285
    fill-cell 1 IVA: 22
do order: 5

# Work in words is no advance, and nobody is asked.
do new invoice
fill-cell 1 Articolo: #
do words: Riparazione
keys F9 Return Return Escape
see Confermato
choose Archivi > Chiudi tutte le finestre

do new invoice
fill-cell 1 Articolo: #
do words: Acconto 30% sull'ordine 1
keys F9
see È l'acconto dell'ordine 1 del 03/04/2026
picture advance-of-order
keys Return Return Return Escape
see L'acconto è segnato nell'ordine 1

choose Archivi > Chiudi tutte le finestre
choose Ordini > Ordini clienti
open Gabbiano
keys F6 Return
fill Tipo: FT
field Totale: 811,30
keys Escape
press Abbandona
choose Archivi > Chiudi tutte le finestre

# Of two orders, the second has the other advance. Its goods are typed, not taken from the order.
do order: 3
do new invoice
fill-cell 1 Articolo: #
do words: Anticipo
keys F9
see È l'acconto di un ordine del cliente?
keys Return Down Return
keys Return Return Escape
see L'acconto è segnato nell'ordine 2
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: FT
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 3
keys Ctrl+S
see Ordine 1 del 03/04/2026: 5 MAC
keys Return
field Totale: 347,70
