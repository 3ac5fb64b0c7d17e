# The note of paid goods is copied, gets another customer by a slip, and is sold after all: each time the others are still his to fetch, and the stock is right.
today 07/09/2026
steps show
    choose Archivi > Chiudi tutte le finestre
    choose #
steps sell
    do show: Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: #
    fill Cliente: C00002
steps stock
    do show: Magazzino > Articoli
    open TAZ
    press Depositi
    cell 1 Quantità: #
begin in counter
choose Magazzino > Articoli
do sell: FT
fill Causale: RIT
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 40
keys F9 Return Return Escape
do sell: DT
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 10
keys Ctrl+S
row 1: Della fattura 1, da ritirare 40 TAZ
keys Return
see Salvato

# The next one is copied from it.
keys Ctrl+D
keys Ctrl+S
row 1: Della fattura 1, da ritirare 30 TAZ
keys Return
see Salvato
see ancora da ritirare: 20
do stock: 50

# Another customer pays for them. Back with the first one they are his again.
do show: Vendite > Documenti di vendita
keys End
open DT
press Modifica
fill Cliente: C00003
keys Ctrl+S
press Salva così
see Salvat
press Cliente
field Da fatturare: Sì
press Modifica
press Righe
fill Cliente: C00002
keys Ctrl+S
row 1: Della fattura 1, da ritirare 30 TAZ
keys Return
see Salvat
press Cliente
field Da fatturare: No

# Whoever ticks "Da fatturare" says that they are others.
press Modifica
pick Da fatturare: Sì
keys Ctrl+S
see Salvat
do stock: 50
do sell: DT
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 1
keys Ctrl+S
row 1: Della fattura 1, da ritirare 30 TAZ
open Altra merce
see Salvato

# A gift is none of them, and the note itself leaves nothing here.
do sell: DT
fill Causale: OMAG
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 1
keys Ctrl+S
see Salvato
do sell: DT
fill Causale: RIT
see non è adatta
keys Escape
press Abbandona

# What an order awaits is what the invoice owes from now on.
do sell: FT
fill Cliente: C00001
fill Causale: RIT
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 2
keys Ctrl+S
row 1: Ordinata, da consegnare Ordine 1 del 09/03/2026: TAZ
keys Return
see Salvato
