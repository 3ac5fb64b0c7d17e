# Ordered goods are typed without their order, which awaits them. Whoever saves them is asked: they leave and arrive once, at the agreed price, and what was paid for them comes off.
today 31/03/2026
steps show
    choose Archivi > Chiudi tutte le finestre
    choose #
steps sell
    do show: Vendite > Documenti di vendita
    keys Ctrl+N
    fill Cliente: C00002
    fill Tipo: #
steps load
    do show: Magazzino > Movimenti di magazzino
    keys Ctrl+N
    fill Causale: ACQ
    fill Cliente/fornitore: F00004
begin in stockroom
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 2
fill-cell 1 Prezzo: 170
fill-cell 2 Articolo: TAZ
fill-cell 2 Quantità: 50
fill-cell 2 Sconto: 10
press Spese e acconti
fill Caparra: 500
keys F9 Return Escape
see Confermato

# A part of it, in another unit, beside more than he has ordered.
do sell: FT
fill-cell 1 Articolo: TAZ
fill-cell 1 U.m.: CF
fill-cell 1 Quantità: 2
fill-cell 2 Articolo: #
fill-cell 2 Descrizione: Blu
keys Ctrl+S
row 1: Ordinata Ordine 1 del 31/03/2026: TAZ
keys Return
see Salvato
cell 1 Quantità: 2
cell 1 Sconto: 10
cell 2 Descrizione: Blu
press Spese e acconti
field Caparra: 500,00
# What is beyond the order is no question.
press Modifica
press Righe
fill-cell 1 Quantità: 5
fill-cell 3 Articolo: TAZ
fill-cell 3 Quantità: 100
keys Ctrl+S
see Salvato

# Other goods of the same kind.
do sell: DT
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 3
keys Ctrl+S
row 1: Ordinata MAC
open Altra merce
see Salvato
press Modifica
fill-cell 1 Quantità: 4
keys Ctrl+S
see Salvato
press Modifica
fill-cell 1 Quantità: 40
keys Ctrl+S
row 1: Ordinata MAC
keys Escape
fill-cell 1 Quantità: 3
keys Ctrl+S
see Salvato
keys F9 Return Return Escape
see Da fatturare
do show: Ordini > Ordini clienti
row 2: Evaso in parte

# What is typed on a load.
do load
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 4
keys Ctrl+S
row 1: Ordinata MAC
keys Return
see Salvato
do show: Magazzino > Movimenti di magazzino
open ACQ
cell 1 Valore unitario: 90,00
do show: Ordini > Ordini a fornitori
row 1: Evaso in parte
