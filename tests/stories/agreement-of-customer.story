# A customer pays what his framework agreement says, though nobody names it; what it hasn't got costs him the usual price.
today 10/02/2026
begin in counter
choose Vendite > Accordi quadro
keys Ctrl+N
fill Codice: GARA26
fill Cliente: C00002
fill Valido dal: 01/01/2026
fill Valido al: 31/12/2026
fill-cell 1 Articolo: MAC
fill-cell 1 Vendita: 170
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre

choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 2
cell 1 Prezzo: 170,00
keys Ctrl+S
see Salvat
choose Archivi > Chiudi tutte le finestre

choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: DT
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 2
cell 1 Prezzo: 170,00
fill-cell 2 Articolo: MAC
fill-cell 2 Quantità: 1
fill-cell 2 Prezzo: 165
fill-cell 3 Articolo: TAZ
not see accordo quadro
fill-cell 3 Quantità: 2

# Another customer doesn't have it, and who was replaced by a slip has it again
fill Cliente: C00001
keys Return
cell 1 Prezzo: 190,00
cell 2 Prezzo: 165,00
fill Cliente: C00002
keys Return
cell 1 Prezzo: 170,00
cell 2 Prezzo: 165,00
keys Ctrl+S
see Salvato
keys Ctrl+D
cell 1 Prezzo: 170,00
