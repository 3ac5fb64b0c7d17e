# A customer's machine is here to be repaired, and goes on to its maker. Norvo asks whose it is, and ours stays.
today 31/03/2026
screen 1366 768
steps show
    choose Archivi > Chiudi tutte le finestre
    choose #
steps move
    do show: Magazzino > Movimenti di magazzino
    keys Ctrl+N
    fill Causale: #
steps send
    do show: Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: DT
    fill Cliente: F00004
    fill Causale: RIP
    fill-cell 1 Articolo: MAC
    fill-cell 1 Quantità: #
    keys Ctrl+S
steps stock
    do show: Magazzino > Articoli
    open MAC
    press Depositi
begin in counter
choose Magazzino > Movimenti di magazzino
do move: TERE
fill Cliente/fornitore: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
keys Ctrl+S
see Salvato

do send: 1
row 1: Di un cliente, qui in riparazione MAC
row 2: Altra merce, dal magazzino
picture customers-machine-to-its-maker
keys Return
see Salvato
field Causale: TERU
press Destinazione e trasporto
field Causale trasporto: Conto riparazione
do stock
cell 1 Quantità: 6

# It comes back, and one of ours goes along the next time.
do move: TERE
fill Cliente/fornitore: F00004
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
keys Ctrl+S
see Salvato
do send: 2
keys Return
see Da un altro deposito: 1 MAC. Norvo ne fa un documento a parte
keys Return
see Salvato
field Causale: RIP
cell 1 Quantità: 1
press Successivo
field Causale: TERU
cell 1 Quantità: 1
do stock
cell 1 Quantità: 5
