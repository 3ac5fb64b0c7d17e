# Who types from paper sees a refused code only later: it is still there, and nothing stands in a wrong cell.
today 31/03/2026
begin in counter
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Cliente: C00002
to-cell 1 Articolo
type 33
keys Return
type 5
keys Return
type TAZ
keys Return
cell 1 Articolo: 33 5 TAZ
keys Backspace
cell 1 Articolo: 33 5 TA
cell 1 Quantità:
keys Ctrl+A
type MAC
keys Return
type 5
keys Return
cell 1 Articolo: MAC
cell 1 Quantità: 5
caret 2 Articolo
type 33
keys Return
see Nessun articolo “33”
seconds pass 1
type TAZ
keys Return
cell 2 Articolo: TAZ
