# Goods came without their delivery note, and were loaded at once. Who types it two days later reads that they are there.
steps load
    choose Magazzino > Movimenti di magazzino
    keys Ctrl+N
    fill Causale: ACQ
    fill Cliente/fornitore: F00005
    fill-cell 1 Articolo: MAC
    fill-cell 1 Quantità: 10
today 10/03/2026
begin in counter
do load
keys Ctrl+S
see Salvato: Carico 2
quit

today 12/03/2026
start again COUNTER
do load
fill DdT n.: 77
fill Data DdT: 10/03/2026
keys Ctrl+S
see La stessa merce è già nel movimento 2 del 10/03/2026
