# A supplier brings one of three machines that he has for work, together with one that was ordered. That one is bought, whatever is said of the other.
today 20/03/2026
steps show
    choose Archivi > Chiudi tutte le finestre
    choose #
    keys Ctrl+N
begin in counter
choose Magazzino > Articoli
do show: Magazzino > Movimenti di magazzino
pick Tipo: Tra depositi
fill Causale: LAV
fill Cliente/fornitore: F00004
fill Dal deposito: 01
fill Al deposito: 04
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 3
keys Ctrl+S
see Salvato
do show: Ordini > Ordini a fornitori
fill Fornitore: F00004
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
fill-cell 1 Prezzo: 90
keys F9 Return Escape
see Confermato
do show: Magazzino > Movimenti di magazzino
fill Causale: ACQ
fill Da ordine n.: 1
fill-cell 2 Articolo: MAC
fill-cell 2 Quantità: 1
keys Ctrl+S
open Nostra, che torna
see Togli da qui quella che torna
keys Return
field Tipo: Carico
fill-cell 2 Articolo:
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre
choose Ordini > Ordini a fornitori
row 1: Evaso
