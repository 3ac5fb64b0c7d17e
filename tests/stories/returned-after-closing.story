# Last year's sale is deleted, as its closing demands: whoever credits what comes back reads that the price is today's.
today 31/03/2026
begin in counter
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: NC
fill Cliente: C00002
to-cell 1 Articolo
type MAC
keys Return
see nessuna vendita in archivio: prezzo di oggi
type 1
keys Return
caret 2 Articolo
see nessuna vendita in archivio: prezzo di oggi
picture back
fill-cell 1 Prezzo: 170
not see nessuna vendita in archivio
