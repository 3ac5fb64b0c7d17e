# Equal rows are printed as one, but boxes aren't pieces, and what comes on another day is no part of the first.
today 12/03/2026
begin in stockroom
choose Manutenzione > Impostazioni dell'azienda
press Ordini
pick Stampa insieme le righe uguali 2: Sì
press Salva
choose Ordini > Ordini a fornitori
keys Ctrl+N
fill Fornitore: F00005
fill-cell 1 Articolo: TAZ
fill-cell 1 U.m.: CF
fill-cell 1 Quantità: 2
fill-cell 2 Articolo: TAZ
fill-cell 2 Quantità: 5
fill-cell 3 Articolo: MAC
fill-cell 3 Quantità: 4
fill-cell 3 Consegna: 15/03/2026
fill-cell 4 Articolo: MAC
fill-cell 4 Quantità: 6
fill-cell 4 Consegna: 30/03/2026
fill-cell 5 Articolo: MAC
fill-cell 5 Quantità: 3
fill-cell 5 Consegna: 15/03/2026
keys F9 Return
printed TAZ | CF | 2
printed TAZ | PZ | 5
printed MAC | PZ | 7
printed MAC | PZ | 6
