# A lot is typed before its row has a quantity: it waits there.
today 31/03/2026
begin in stockroom
choose Magazzino > Movimenti di magazzino
keys Ctrl+N
fill Data: 05/03/2026
fill Causale: ACQ
fill-cell 1 Articolo: CAF
to-cell 1 Quantità
press Lotti…
type a1
keys Return
fill-cell 1 Scadenza: 30/06/2026
keys Ctrl+S
fill-cell 1 Quantità: 5
press Lotti…
cell 1 Lotto o matricola: A1
