# What a supplier hasn't sent is ordered again in boxes as large as they were, though the article's card has others by now.
today 31/03/2026
begin in stockroom
choose Magazzino > Movimenti di magazzino
keys Ctrl+N
fill Data: 05/03/2026
fill Da ordine n.: 1
fill-cell 2 Quantità: 2
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Articoli
open TAZ
press Modifica
fill Che contiene: 10
keys Ctrl+S
choose Archivi > Chiudi tutte le finestre
choose Ordini > Ordini a fornitori
open Evaso in parte
keys Ctrl+D
press Solo ciò che manca
cell 1 Quantità: 3
field In ordine: 72
fill Tipo: OF
keys Ctrl+S
see Salvato
cell 1 Quantità: 3
field In ordine: 72
close

# A movement that is only looked at stands in no order's way.
choose Magazzino > Movimenti di magazzino
open ACQ
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 3
press Evasione
pick Evasione: Con un movimento
keys F9 Return Escape
see Confermato
keys F6
press Evadi
cell 1 Quantità: 3
keys Ctrl+S
see Salvato: Scarico 2
quit
