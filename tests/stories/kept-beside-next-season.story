# A shop keeps what it has had on trial, and has ordered more of it for March. What is kept isn't March's, unless somebody says so.
today 05/10/2026
begin in counter
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: DT
fill Cliente: C00002
fill Causale: VIS
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 8
keys F9 Return Return Escape
choose Archivi > Chiudi tutte le finestre
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 30
fill-cell 1 Consegna: 15/03/2027
keys F9 Return Escape
see Confermato
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: FT
fill Cliente: C00002
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 8
keys Ctrl+S
row 1: In prova da lui, non ordinata TAZ
row 2: In prova da lui, e ordinata Ordine 1, per il 15/03/2027: 30 TAZ
keys Return
see Salvat
choose Archivi > Chiudi tutte le finestre
choose Ordini > Ordini clienti
open Gabbiano
cell 1 Da evadere: 30
