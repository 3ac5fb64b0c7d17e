# Coffee of two lots is typed in one row, and two orders await it. Each order has its part, with its lots.
today 20/03/2026
steps show
    choose Archivi > Chiudi tutte le finestre
    choose #
steps order
    do show: Ordini > Ordini clienti
    keys Ctrl+N
    fill Cliente: C00001
    fill-cell 1 Articolo: CAF
    fill-cell 1 Quantità: #
    keys F9 Return Escape
    see Confermato
begin in stockroom
choose Magazzino > Movimenti di magazzino
keys Ctrl+N
fill Data: 05/03/2026
fill Causale: ACQ
fill-cell 1 Articolo: CAF
fill-cell 1 Quantità: 40
to-cell 1 Quantità
press Lotti…
type a1
keys Return
fill-cell 1 Quantità: 12
fill-cell 1 Scadenza: 30/06/2026
fill-cell 2 Lotto o matricola: a2
fill-cell 2 Scadenza: 31/07/2026
keys Ctrl+S Ctrl+S
see Salvato
do order: 10
do order: 20
do show: Vendite > Documenti di vendita
keys Ctrl+N
fill Cliente: C00001
fill Tipo: DT
fill-cell 1 Articolo: CAF
fill-cell 1 Quantità: 30
keys F3
type a1
keys Return
fill-cell 1 Quantità: 12
fill-cell 2 Lotto o matricola: a2
keys Ctrl+S Ctrl+S
row 1: Ordinata Ordini 1, 2: CAF
keys Return
see Salvato
cell 1 Quantità: 10
cell 1 Lotti: *
cell 2 Quantità: 20
cell 2 Lotti: *
do show: Magazzino > Lotti
open A1
field Giacenza: 0
do show: Ordini > Ordini clienti
row 2: Evaso
row 3: Evaso

# So has a load that two orders to a supplier await.
steps buy
    do show: Ordini > Ordini a fornitori
    keys Ctrl+N
    fill Fornitore: F00005
    fill-cell 1 Articolo: CAF
    fill-cell 1 Quantità: #
    fill-cell 1 Prezzo: 8
    keys F9 Return Escape
    see Confermato
do buy: 10
do buy: 20
do show: Magazzino > Movimenti di magazzino
keys Ctrl+N
fill Data: 20/03/2026
fill Causale: ACQ
fill Cliente/fornitore: F00005
fill-cell 1 Articolo: CAF
fill-cell 1 Quantità: 30
to-cell 1 Quantità
press Lotti…
type b1
keys Return
fill-cell 1 Quantità: 12
fill-cell 1 Scadenza: 30/06/2026
fill-cell 2 Lotto o matricola: b2
fill-cell 2 Scadenza: 31/07/2026
keys Ctrl+S Ctrl+S
row 1: Ordinata Ordini 1, 2: CAF
keys Return
see Salvato
do show: Magazzino > Movimenti di magazzino
open F00005
cell 1 Quantità: 10
cell 1 Lotti: *
cell 2 Quantità: 20
cell 2 Lotti: *
do show: Ordini > Ordini a fornitori
row 2: Evaso
row 3: Evaso
