# A stored load, and a note, get another party by a slip, who is put right at once: their goods are still those on order, at its price.
today 31/03/2026
steps show
    choose Archivi > Chiudi tutte le finestre
    choose #
begin in counter
choose Ordini > Ordini a fornitori
keys Ctrl+N
fill Fornitore: F00004
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 3
fill-cell 1 Prezzo: 76
keys F9 Return Escape
see Confermato
do show: Magazzino > Movimenti di magazzino
keys Ctrl+N
fill Causale: ACQ
fill Cliente/fornitore: F00004
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 3
keys Ctrl+S
row 1: Ordinata
keys Return
see Salvato
do show: Magazzino > Movimenti di magazzino
open ACQ
press Modifica
fill Cliente/fornitore: F00005
cell 1 Valore unitario:
fill Cliente/fornitore: F00004
keys Ctrl+S
row 1: Ordinata Ordine 1
keys Return
see Salvato
cell 1 Valore unitario: 76,00
do show: Ordini > Ordini a fornitori
row 1: Evaso

do show: Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 4
fill-cell 1 Prezzo: 170
keys F9 Return Escape
see Confermato
do show: Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: DT
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 4
keys Ctrl+S
row 1: Ordinata
keys Return
see Salvato
press Modifica
fill Cliente: C00001
cell 1 Prezzo: 190,00
fill Cliente: C00002
keys Ctrl+S
row 1: Ordinata Ordine 1
keys Return
see Salvato
cell 1 Prezzo: 170,00
do show: Ordini > Ordini clienti
row 2: Hotel Gabbiano Evaso
quit
