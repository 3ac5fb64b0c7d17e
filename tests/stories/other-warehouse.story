# Whoever orders from, or takes back into, another warehouse than his own reads the stock that is there.
today 31/03/2026
begin in counter
quit
second warehouse in COUNTER: Modena
start again COUNTER
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: NC
fill Cliente: C00002
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 3
field Dopo: 73
press Riferimenti
fill Al magazzino: 02
press Righe
field Giacenza: 0
field Dopo: 3
keys Escape
press Abbandona
choose Archivi > Chiudi tutte le finestre
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: TAZ
field Giacenza: 70
press Evasione
fill Dal magazzino: 02
press Righe
field Giacenza: 0
