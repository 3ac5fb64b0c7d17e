# An order has three deliveries. F6 shows their days and proposes the one that is due, then the next one
today 05/10/2026
begin in counter
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 5
fill-cell 1 Consegna: 05/10/2026
fill-cell 2 Articolo: TAZ
fill-cell 2 Quantità: 6
fill-cell 2 Consegna: 15/12/2026
fill-cell 3 Articolo: TAZ
fill-cell 3 Quantità: 7
fill-cell 3 Consegna: 15/03/2027
keys F9 Return Escape
see Confermato
keys F6
row 2: sì TAZ Tazzine 05/10/2026
row 3: no TAZ Tazzine 15/12/2026
row 4: no TAZ Tazzine 15/03/2027
keys Return
cell 1 Quantità: 5
keys Ctrl+S
see Salvat
choose Archivi > Chiudi tutte le finestre
choose Ordini > Ordini clienti
open Gabbiano
keys F6
row 2: sì TAZ Tazzine 15/12/2026
row 3: no TAZ Tazzine 15/03/2027

# A machine that comes back, without a day, leaves with the next delivery
keys Escape
choose Archivi > Chiudi tutte le finestre
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00003
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 5
fill-cell 1 Consegna: 15/12/2026
fill-cell 2 Articolo: MAC
fill-cell 2 Quantità: -1
keys F9 Return Escape
see Confermato
keys F6
row 2: sì TAZ Tazzine 15/12/2026
row 3: sì MAC
