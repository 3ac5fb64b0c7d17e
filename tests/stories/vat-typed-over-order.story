# What was typed over an order's VAT code stays when the customer is changed by a slip and back.
today 31/03/2026
begin in counter
choose Archivi > Clienti e fornitori
open Gabbiano
press Modifica
press Condizioni
fill Aliquota IVA: N3.5
keys Ctrl+S
choose Archivi > Chiudi tutte le finestre
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 2
keys F9 Return Escape
keys F6
press Evadi
cell 1 IVA: N3.5
fill-cell 1 IVA: 22
fill Cliente: C00003
see L'ordine è di un altro cliente
press Continua
cell 1 IVA: 22
fill Cliente: C00002
cell 1 IVA: 22
keys Escape
press Abbandona
quit
