# Who types from paper what comes back isn't held at a price that no sale gives: the next code and its quantity stand where they belong.
today 31/03/2026
begin in counter
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: NC
fill Cliente: C00002
to-cell 1 Articolo
type MAC
keys Return
type 2
keys Return
type TAZ
keys Return
type 12
keys Return
see Righe 1 e 2 · nessuna vendita in archivio: prezzo di oggi
picture returns-typed-from-paper
cell 1 Prezzo: 190,00
cell 2 Articolo: TAZ
cell 2 Quantità: 12
