# Who takes in goods far from the server doesn't wait for each thing that the other side has on trial, nor for its lot.
today 31/03/2026
steps show
    choose Archivi > Chiudi tutte le finestre
    choose #
steps lend
    do show: Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: DT
    fill Causale: VIS
    fill Cliente: C00002
    fill-cell 1 Articolo: CAF
    fill-cell 1 Quantità: 1
    press Lotti…
    type #
    keys Return
    keys Ctrl+S
    keys F9 Return Return Escape
    see Confermato
begin in stockroom
choose Magazzino > Movimenti di magazzino
keys Ctrl+N
fill Data: 05/03/2026
fill Causale: ACQ
fill-cell 1 Articolo: CAF
fill-cell 1 Quantità: 6
press Lotti…
fill-cell 1 Lotto o matricola: A1
fill-cell 1 Quantità: 1
fill-cell 1 Scadenza: 20/12/2026
fill-cell 2 Lotto o matricola: A2
fill-cell 2 Quantità: 1
fill-cell 2 Scadenza: 20/12/2026
fill-cell 3 Lotto o matricola: A3
fill-cell 3 Quantità: 1
fill-cell 3 Scadenza: 20/12/2026
fill-cell 4 Lotto o matricola: A4
fill-cell 4 Quantità: 1
fill-cell 4 Scadenza: 20/12/2026
fill-cell 5 Lotto o matricola: A5
fill-cell 5 Quantità: 1
fill-cell 5 Scadenza: 20/12/2026
fill-cell 6 Lotto o matricola: A6
fill-cell 6 Quantità: 1
fill-cell 6 Scadenza: 20/12/2026
keys Ctrl+S Ctrl+S
see Salvato
do lend: A1
do lend: A2
do lend: A3
do lend: A4
do lend: A5
open the network
at anna
start --client
press È la stessa
choose Magazzino > Movimenti di magazzino
keys Ctrl+N
pick Tipo: Carico
fill Causale: ACQ
fill Cliente/fornitore: C00002
fill-cell 1 Articolo: CAF
fill-cell 1 Quantità: 1
press Lotti…
type a1
keys Return Ctrl+S
round trips 3: keys Ctrl+S
row 1: Nostra, che torna
