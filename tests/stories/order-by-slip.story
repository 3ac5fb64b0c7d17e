# Between an order and its invoice: the customer becomes exempt from VAT, and the clerk's hand slips.
today 31/03/2026
begin in counter
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 2
fill-cell 1 Prezzo: 150
fill-cell 2 Articolo: TAZ
fill-cell 2 Quantità: 3
fill-cell 2 IVA: 10
press Spese e acconti
fill Caparra: 100
keys F9 Return Escape
choose Archivi > Chiudi tutte le finestre
choose Archivi > Clienti e fornitori
open Gabbiano
press Modifica
press Condizioni
fill Aliquota IVA: N3.5
keys Ctrl+S
choose Archivi > Chiudi tutte le finestre
choose Ordini > Ordini clienti
open Gabbiano
keys F6
press Evadi
fill Tipo: FT
cell 1 IVA: N3.5
# Somebody meant this one
cell 2 IVA: 10

# Other articles typed over the ordered ones, and the right ones again
fill-cell 1 Articolo: ZUC
fill-cell 2 Articolo: ZUC
see non ha più merce qui
fill-cell 1 Articolo: MAC
see ha di nuovo la sua merce qui
cell 1 Quantità: 2
cell 1 Prezzo: 150,00
fill-cell 2 Articolo: TAZ
cell 2 Quantità: 3
press Spese e acconti
field Caparra: 100,00
press Righe
keys F9 Return Return Escape
see Confermato
close
see Evaso
choose Archivi > Chiudi tutte le finestre

# The order that is done, not another customer's of the same number
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: FT
fill Cliente: C00002
fill Da ordine n.: 1
see L'ordine è già stato evaso per intero
keys Escape
press Abbandona
quit
