# A customer's own machine goes home after its repair, and somebody types it as if it were sold. Norvo asks, and his leaves: ours stays.
today 31/03/2026
screen 1366 768
steps show
    choose Archivi > Chiudi tutte le finestre
    choose #
steps bring
    do show: Magazzino > Movimenti di magazzino
    keys Ctrl+N
    fill Causale: TERE
    fill Cliente/fornitore: C00002
    fill-cell 1 Articolo: MAC
    fill-cell 1 Quantità: #
    keys Ctrl+S
    see Salvato
steps type
    do show: Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: #
    fill Cliente: C00002
    fill-cell 1 Articolo: MAC
    fill-cell 1 Quantità: 1
steps stock
    do show: Magazzino > Articoli
    open MAC
    press Depositi
    cell 1 Quantità: 6
begin in counter
choose Magazzino > Movimenti di magazzino
do bring: 3

# On a note, with the hours that it took.
do type: DT
fill-cell 2 Articolo: POSA
fill-cell 2 Quantità: 2
keys Ctrl+S
row 1: Sua, qui in riparazione MAC
row 2: Altra merce, dal magazzino
picture repaired-machine
keys Return
see Salvato
cell 1 Prezzo:
field Causale: TERU
keys F9 Return Return Escape
see Da fatturare
do stock

# The repair is charged on the machine's own row of an invoice. It goes home with a note, which Norvo writes.
do type: FT
fill-cell 1 Prezzo: 35
keys Ctrl+S
keys Return
see Da un altro deposito: 1 MAC. Norvo ne fa un documento a parte
keys Return
see Salvato
cell 1 Importo: 35,00
press Successivo
field Causale: TERU
cell 1 Articolo: MAC
cell 1 Importo:
do stock

# So it does beside a spare part of ours.
do type: FT
fill-cell 2 Articolo: TAZ
fill-cell 2 Quantità: 6
keys Ctrl+S
keys Return
keys Return
see Salvato
cell 1 Articolo: TAZ
do stock
cell 30 Quantità:

# The row with a price of its own is his machine, and the other one is new.
do bring: 1
do type: FT
fill-cell 1 Prezzo: 35
fill-cell 2 Articolo: MAC
fill-cell 2 Quantità: 1
keys Ctrl+S
keys Return
see Da un altro deposito: 1 MAC
keys Return
see Salvato
cell 1 Importo: 35,00
cell 2 Articolo: MAC
cell 2 Prezzo: 190,00
