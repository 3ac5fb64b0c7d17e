# What a delivery note says otherwise than its order: another size, boxes in place of pieces, a supplier typed by a slip.
today 31/03/2026
begin in stockroom
choose Ordini > Ordini a fornitori
keys Ctrl+N
fill Fornitore: F00005
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 4
fill-cell 1 Prezzo: 90
fill-cell 2 Articolo: TAZ
fill-cell 2 Quantità: 60
fill-cell 2 Prezzo: 10
keys F9 Return Escape
see Confermato
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Movimenti di magazzino
keys Ctrl+N
fill Cliente/fornitore: F00005
fill Da ordine n.: 1
cell 2 Quantità: 60
fill-cell 2 U.m.: CF
cell 2 Quantità: 5
cell 2 Importo: 600,00
fill-cell 2 U.m.: PZ
cell 2 Quantità: 60
fill-cell 2 Quantità: 3
fill-cell 2 U.m.: CF
cell 2 Quantità: 3
picture ordered-goods-corrected
to-cell 2 Articolo
keys Ctrl+E

# The cups that came in place of the grinders were ordered, too.
fill-cell 1 Articolo: TAZ
cell 1 Quantità: 4
cell 1 Valore unitario: 10,00
fill-cell 1 Articolo: CAF
fill-cell 1 Articolo: MAC
cell 1 Quantità: 4
cell 1 Valore unitario: 90,00
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 60

# Return goes back to the supplier that has sent them.
fill Cliente/fornitore: F00004
see L'ordine è di un altro cliente o fornitore
keys Return
field Cliente/fornitore: F00005
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre
choose Ordini > Ordini a fornitori
open Evaso in parte
cell 1 Da ricevere: 4
cell 2 Da ricevere:
choose Archivi > Chiudi tutte le finestre

# So do goods that leave.
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 60
fill-cell 1 Prezzo: 20
keys F9 Return Escape
see Confermato
keys F6
press Evadi
cell 1 Quantità: 60
fill-cell 1 U.m.: CF
cell 1 Quantità: 5
cell 1 Importo: 1.200,00
