# May's wages are copied from April's: the copy is an entry of today, as that of an order or an invoice.
today 29/05/2026
begin in emilia
choose Contabilità > Prima nota
keys Ctrl+N Ctrl+1
fill Data: 27/04/2026
fill Causale: STIP
fill-cell 1 Conto dare: 33.01.001
fill-cell 1 Conto avere: 25.02.001
fill-cell 1 Dare: 3000
keys Ctrl+S
see Salvat
field Data: 27/04/2026
keys Escape
keys End
keys Ctrl+D
field Data: 29/05/2026
