# Coffee comes in, and its expiry gets last year's number: who types it is asked at once. Nobody was, until the coffee was to be sold.
today 31/03/2026
begin in stockroom
choose Magazzino > Movimenti di magazzino
keys Ctrl+N
fill Causale: ACQ
fill Cliente/fornitore: F00005
fill-cell 1 Articolo: CAF
fill-cell 1 Quantità: 20
fill-cell 1 Valore unitario: 10
press Lotti…
type a1
keys Return
fill-cell 1 Scadenza: 20/06/2025
keys Ctrl+S
see Questo lotto è già scaduto
keys Return
fill-cell 1 Scadenza: 20/06/2026
keys Ctrl+S
keys Ctrl+S
see Salvato
