# Machines that went out to be worked on come back, and that is typed as it was when they went: "Tra depositi", LAV, and whose they were.
# The card turns round. It sent them out once more, from a shelf that hadn't so many.
steps worked on
    keys Ctrl+N
    pick Tipo: Tra depositi
    fill Causale: LAV
    fill Cliente/fornitore: F00004
    fill-cell 1 Articolo: MAC
    fill-cell 1 Quantità: #
    keys Ctrl+S
steps went from
    see Salvato
    press Precedente
    field Dal deposito: #
today 31/03/2026
begin in counter
choose Magazzino > Movimenti di magazzino
do worked on: 2
do went from: 01

# They were twice as many: a correction sends nothing back.
press Modifica
fill-cell 1 Quantità: 4
keys Ctrl+S
see Salvato
field Dal deposito: 01
do worked on: 4
row 1: Nostra, che torna MAC, dal deposito 04 al 01
row 2: Altra merce
picture work-typed-as-it-went
keys Return
do went from: 04
field Al deposito: 01

# More than he has can't come back, and others may follow the first ones.
do worked on: 1
do went from: 01
do worked on: 2
do went from: 01
do worked on: 3
keys End Return
do went from: 01

# A copy of that movement is asked about, too.
keys Ctrl+D Ctrl+S
row 1: Nostra, che torna MAC
keys Return
do went from: 04

# What a customer has tried comes back in the same way.
steps tried
    keys Ctrl+N
    pick Tipo: Tra depositi
    fill Causale: VIS
    fill Cliente/fornitore: C00001
    fill-cell 1 Articolo: TAZ
    fill-cell 1 Quantità: 2
    keys Ctrl+S
do tried
do went from: 01
do tried
row 1: Nostra, che torna TAZ, dal deposito 05 al 01
keys Return
do went from: 05
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Articoli
open MAC
field Giacenza: 6
press Depositi
field Non disponibile: 3
