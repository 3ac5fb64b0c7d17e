# A load with two lots, then an unload that takes no more of a lot than it has.
today 31/03/2026
begin in stockroom
choose Magazzino > Movimenti di magazzino
keys Ctrl+N
fill Data: 05/03/2026
keys F4
see ACQ
not see VEN
keys Escape
fill Causale: ACQ
fill-cell 1 Articolo: CAF
fill-cell 1 Quantità: 12
see lotti da indicare
keys Ctrl+S
see I lotti non corrispondono alla quantità
keys F3
type a1
keys Return
cell 1 Quantità: 12
type 5
keys Return Return
type 30/06/2026
keys Return
field Da assegnare: 7
type b2
keys Return
cell 2 Quantità: 7
fill-cell 2 Produzione: 01/03/2026
fill-cell 2 Scadenza: 28/02/2026
see La scadenza viene prima della produzione
fill-cell 2 Scadenza: 10/03/2026
picture lots
keys Ctrl+S
cell 1 Lotti: *
see lotti A1, B2
keys Ctrl+S
see Salvato: Carico 1

keys Ctrl+2
fill Data: 12/03/2026
fill Causale: VEN
fill-cell 1 Articolo: CAF
fill-cell 1 Quantità: 8
press Lotti…
type b2
keys Return
see Il lotto è scaduto
fill-cell 1 Lotto o matricola: ZZ
see Questo codice non è in archivio
fill-cell 1 Lotto o matricola:
to-cell 1 Lotto o matricola
see F4 sceglie dai lotti
keys F4
rows 2
picture lot-choice
open A1
keys Return
cell 1 Lotto o matricola: A1
cell 1 Quantità: 5
cell 1 Scadenza: 30/06/2026
fill-cell 1 Quantità: 6
see Il lotto non ha questa quantità
fill-cell 1 Quantità: 5
keys Ctrl+S
cell 1 Lotti:
fill-cell 1 Quantità: 5
cell 1 Lotti: *
keys Ctrl+S
see Salvato: Scarico 2
keys Escape

# What the stored unload took is still its own to take.
open VEN
see lotto A1
press Modifica
to-cell 1 Quantità
press Lotti…
fill-cell 1 Quantità: 4
keys Ctrl+S
fill-cell 1 Quantità: 4
keys Ctrl+S
see Salvato: Scarico 2
keys Escape
close
choose Magazzino > Articoli
open CAF
field Giacenza: 8
close

# No customer gets an expired lot, not as a gift either; it is thrown away, or goes back to its supplier.
choose Magazzino > Movimenti di magazzino
keys Ctrl+N Ctrl+2
fill Data: 12/03/2026
fill Causale: OMAG
fill Cliente/fornitore: C00001
fill-cell 1 Articolo: CAF
fill-cell 1 Quantità: 2
press Lotti…
type b2
keys Return
see Il lotto è scaduto
keys Escape
press Abbandona
fill Causale: RETS
fill Cliente/fornitore:
to-cell 1 Quantità
press Lotti…
type b2
keys Return Ctrl+S
keys Ctrl+S
see Salvato: Scarico 3
keys Escape
open RETS
press Modifica
fill Causale: VEN
keys Ctrl+S
see il lotto B2 è scaduto il 10/03/2026
keys Escape
press Abbandona

# At the customer's a lot may expire: it comes back beside fresh goods, but doesn't leave again.
keys Ctrl+N Ctrl+2
fill Data: 12/03/2026
fill Causale: VEN
fill Cliente/fornitore: C00002
fill-cell 1 Articolo: CAF
fill-cell 1 Quantità: -2
press Lotti…
type b2
keys Return
cell 1 Quantità: -2
keys Ctrl+S Ctrl+S
see Salvato: Scarico 4
keys Escape
open Hotel
press Modifica
fill-cell 1 Quantità: 2
keys Ctrl+S
see I lotti non corrispondono alla quantità
press Lotti…
fill-cell 1 Quantità: 2
keys Ctrl+S
see Il lotto è scaduto
keys Escape
press Abbandona
keys Escape
press Abbandona
quit
