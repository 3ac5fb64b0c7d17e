# A price is corrected on an order whose goods have left: the delivery note that keeps the former one is named.
today 31/03/2026
begin in counter
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 5
keys F9 Return Escape
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: DT
fill Cliente: C00002
fill Da ordine n.: 1
cell 1 Prezzo: 190,00
keys F9 Return Return Escape
choose Archivi > Chiudi tutte le finestre
choose Ordini > Ordini clienti
open Gabbiano
press Modifica
fill-cell 1 Prezzo: 180
keys Ctrl+S
see Il prezzo di prima resta in: Documento di trasporto 1
