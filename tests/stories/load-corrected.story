# A load whose article is corrected asks for the quantity that went with it, and keeps its value when its reason is.
today 12/03/2026
begin in counter
choose Magazzino > Movimenti di magazzino
keys Ctrl+N
fill Causale: ACQ
fill Cliente/fornitore: F00004
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 10
fill-cell 1 Articolo: MAC
keys Ctrl+S
see Manca la quantità
keys Escape
fill-cell 1 Quantità: 10
fill-cell 1 Valore unitario: 84
fill Causale: RETC
fill Causale: ACQ
cell 1 Valore unitario: 84,00
keys Ctrl+S
see Salvato
