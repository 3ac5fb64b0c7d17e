# The goods of a delivery note are typed, then the order that they belong to is named: they are one load.
today 31/03/2026
begin in stockroom
choose Magazzino > Movimenti di magazzino
keys Ctrl+N
fill Causale: ACQ
fill Cliente/fornitore: F00004
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 60
fill-cell 2 Articolo: MAC
fill-cell 2 Quantità: 3
fill-cell 2 Importo: 285
fill-cell 3 Articolo: MAC
fill-cell 3 Quantità: 1
fill Da ordine n.: 1
keys Return
cell 1 Valore unitario: 10,00
cell 2 Valore unitario: 95,00
cell 3 Valore unitario: 90,00
field Totale con IVA: 1.189,50
keys Escape
press Abbandona
keys Ctrl+N
fill Causale: ACQ
fill Cliente/fornitore: F00004
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 4
keys Ctrl+S
open Altra merce
see Salvato
keys Escape
choose Ordini > Ordini a fornitori
row 1: Confermato
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Movimenti di magazzino
open ACQ
press Modifica
fill Da ordine n.: 1
see Hai già scritto MAC senza ordine
keys Return
cell 1 Valore unitario: 90,00
cell 2 Articolo: TAZ
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Articoli
open MAC
field Giacenza: 4
choose Archivi > Chiudi tutte le finestre
choose Ordini > Ordini a fornitori
row 1: Evaso
