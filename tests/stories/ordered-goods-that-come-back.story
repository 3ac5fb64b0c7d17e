# A supplier who has our grinder for work brings it back while he owes us others that are ordered: who says so doesn't close the order.
today 31/03/2026
begin in stockroom
choose Magazzino > Movimenti di magazzino
keys Ctrl+N
pick Tipo: Tra depositi
fill Causale: LAV
fill Cliente/fornitore: F00004
fill Dal deposito: 01
fill Al deposito: 04
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
fill-cell 2 Articolo: CAF
fill-cell 2 Quantità: 1
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Movimenti di magazzino
keys Ctrl+N
fill Causale: ACQ
fill Cliente/fornitore: F00004
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
keys Ctrl+S
row 1: Ordinata MAC
row 2: Nostra, che torna MAC, nel deposito 04
row 3: Altra merce
picture goods-of-a-load
open Nostra
see Torna dal deposito 04 al 01
cell 1 Quantità: 1
keys Escape
press Abbandona
choose Archivi > Chiudi tutte le finestre
choose Ordini > Ordini a fornitori
row 1: Confermato

# Beside others that are ordered, ours are asked about, too.
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Movimenti di magazzino
keys Ctrl+N
fill Causale: ACQ
fill Cliente/fornitore: F00004
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 60
fill-cell 2 Articolo: CAF
fill-cell 2 Quantità: 1
keys Ctrl+S
row 1: Ordinata TAZ
keys Return
row 1: Nostra, che torna CAF
rows 2
keys Return
see scegli il tipo «Tra depositi»
