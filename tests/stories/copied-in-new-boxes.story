# A box holds 10 packs from now on, where it held 12: who copies an invoice or an order sells and buys today's boxes,
# and a credit note takes back those that were sold.
today 20/03/2026
steps boxes of
    choose Magazzino > Articoli
    open TAZ
    press Modifica
    fill Seconda unità: SC
    fill Che contiene: #
    keys Ctrl+S
    see Salvato
    choose Archivi > Chiudi tutte le finestre
steps stock
    choose Magazzino > Articoli
    open TAZ
    field Giacenza: #
    choose Archivi > Chiudi tutte le finestre
steps on order
    choose Magazzino > Articoli
    open TAZ
    field In ordine: #
    choose Archivi > Chiudi tutte le finestre
begin in counter
do boxes of: 12
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: FT
fill Cliente: C00002
fill-cell 1 Articolo: TAZ
fill-cell 1 U.m.: SC
fill-cell 1 Quantità: 2
cell 1 Prezzo: 270,00
keys F9 Return Return Escape
see Confermato
choose Archivi > Chiudi tutte le finestre
choose Ordini > Ordini a fornitori
keys Ctrl+N
fill Fornitore: F00004
fill-cell 1 Articolo: TAZ
fill-cell 1 U.m.: SC
fill-cell 1 Quantità: 3
fill-cell 1 Prezzo: 100
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre
do stock: 46
do on order: 36
do boxes of: 10

choose Vendite > Documenti di vendita
open FT
keys Ctrl+D Ctrl+S
see TAZ, prezzo da 270 a 225
keys Return
see Salvato
cell 1 Prezzo: 225,00
choose Archivi > Chiudi tutte le finestre
do stock: 26
choose Ordini > Ordini a fornitori
open 366,00
keys Ctrl+D Ctrl+S
see Salvato
cell 1 Prezzo: 100,00
choose Archivi > Chiudi tutte le finestre
do on order: 66

choose Vendite > Documenti di vendita
open Confermat
keys Ctrl+D
fill Tipo: NC
to-cell 1 Prezzo
see ultimo prezzo 270,00
keys Ctrl+S
see Salvato
cell 1 Prezzo: 270,00
choose Archivi > Chiudi tutte le finestre
do stock: 50

# So does a load.
do boxes of: 12
choose Magazzino > Movimenti di magazzino
keys Ctrl+N
fill Causale: ACQ
fill Cliente/fornitore: F00004
fill-cell 1 Articolo: TAZ
fill-cell 1 U.m.: SC
fill-cell 1 Quantità: 2
fill-cell 1 Valore unitario: 100
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre
do stock: 74
do boxes of: 10
choose Magazzino > Movimenti di magazzino
open ACQ
field Quantità fiscale: 24
keys Ctrl+D
field Quantità fiscale: 20
cell 1 Valore unitario: 100,00
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre
do stock: 94
