# An ordered article typed again over a slip, after some of the order has come in by its number meanwhile.
today 31/03/2026
begin in counter
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 10
fill-cell 1 Prezzo: 150
keys F9 Return Escape
choose Archivi > Chiudi tutte le finestre
choose Ordini > Ordini clienti
open Gabbiano
keys F6
press Evadi
fill Tipo: FT
fill-cell 1 Articolo: ZUC
fill Da ordine n.: 1
keys Return
fill-cell 2 Quantità: 4
fill-cell 1 Articolo: MAC
cell 1 Quantità: 6
cell 1 Prezzo: 150,00
see 1.830,00
keys F9 Return Return Escape
see Confermato
close
see Evaso
quit
