# The same job is ordered again: its order is copied, and waits for the customer's new number. It had that of the job before, on all papers.
# What is still open may be parted by a copy, under the same number.
today 31/03/2026
steps copied
    choose Archivi > Chiudi tutte le finestre
    choose Ordini > Ordini clienti
    open Gabbiano
    keys Ctrl+D
begin in counter
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00002
fill Vostro ordine: PO 18
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 12
keys F9 Return Escape
see Confermato
do copied
field Vostro ordine: PO 18
keys Escape
press Abbandona
keys F6 Return
keys F9 Return Return Escape
see Da fatturare
do copied
field Vostro ordine:
