# Cups are ordered in three drops of 5, each at its own price. A delivery note of the first one is corrected to 7, for so many have left: two are of the second drop, at its
# price. Beyond the order they are other goods
today 05/10/2026
begin in counter
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 5
fill-cell 2 Articolo: TAZ
fill-cell 2 Quantità: 5
fill-cell 2 Prezzo: 24
fill-cell 3 Articolo: TAZ
fill-cell 3 Quantità: 5
keys F9 Return Escape
see Confermato
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: DT
fill Cliente: C00002
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 5
keys Ctrl+S
keys Return
see Salvat
press Modifica
fill-cell 1 Quantità: 7
keys Ctrl+S
see Salvat
cell 1 Quantità: 5
cell 2 Quantità: 2
cell 2 Prezzo: 24,00
choose Archivi > Chiudi tutte le finestre
choose Ordini > Ordini clienti
open Gabbiano
cell 2 Da evadere: 3

# Both rows are corrected upwards: what is beyond the first drop is of the third one
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
open Gabbiano
press Modifica
fill-cell 1 Quantità: 6
fill-cell 2 Quantità: 5
keys Ctrl+S
see Salvat
cell 1 Quantità: 5
cell 2 Quantità: 1
cell 2 Prezzo: 22,50
cell 3 Quantità: 5
cell 3 Prezzo: 24,00
field Totale: 311,10
