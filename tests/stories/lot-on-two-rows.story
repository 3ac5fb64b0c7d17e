# Rows of a load name a new lot, the first without an expiry, the others with two: the last one reads which of
# them it gets.
today 31/03/2026
begin in stockroom
choose Magazzino > Movimenti di magazzino
keys Ctrl+N
fill Causale: ACQ
fill-cell 1 Articolo: CAF
fill-cell 1 Quantità: 10
press Lotti…
fill-cell 1 Lotto o matricola: L1
fill-cell 1 Quantità: 10
keys Ctrl+S
press Continua
fill-cell 2 Articolo: CAF
fill-cell 2 Quantità: 5
press Lotti…
fill-cell 1 Lotto o matricola: L1
fill-cell 1 Quantità: 5
fill-cell 1 Scadenza: 30/06/2026
keys Ctrl+S
fill-cell 3 Articolo: CAF
fill-cell 3 Quantità: 2
press Lotti…
fill-cell 1 Lotto o matricola: L1
fill-cell 1 Quantità: 2
fill-cell 1 Scadenza: 31/12/2026
keys Ctrl+S Ctrl+S
see Le date di un lotto esistente non si cambiano qui
see già scritto: Lotto L1, scade il 30/06/2026
keys Ctrl+S
see Salvato: Carico 1
