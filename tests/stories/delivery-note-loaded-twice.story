# A supplier's delivery note that is in a load already is loaded again only by who wants it.
today 31/03/2026
begin in stockroom
choose Magazzino > Movimenti di magazzino
steps load note
    keys Ctrl+N
    fill Data: 10/03/2026
    fill Causale: ACQ
    fill Cliente/fornitore: F00004
    fill DdT n.: #
    fill Data DdT: 09/03/2026
    fill-cell 1 Articolo: TAZ
    fill-cell 1 Quantità: 5
    fill-cell 1 Valore unitario: 20
    keys Ctrl+S
do load note: 77
open Altra merce
see Salvato: Carico 1
do load note: 78
open Altra merce
see Salvato: Carico 2
do load note: 77
see Il DdT 77 del 09/03/2026 di
see è già nel carico 1. Vuoi continuare ugualmente?
keys Return
fill DdT n.: 79
keys Ctrl+S
open Altra merce
see Salvato: Carico 3
do load note: 77
press Salva così
open Altra merce
see Salvato: Carico 4

# One that has closed an order is asked about once, too.
keys Ctrl+N
fill Da ordine n.: 1
fill DdT n.: 80
fill Data DdT: 09/03/2026
keys Ctrl+S
see Salvato: Carico 5
keys Ctrl+N
fill Causale: ACQ
fill Cliente/fornitore: F00004
fill DdT n.: 80
fill Data DdT: 09/03/2026
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 4
fill-cell 1 Valore unitario: 90
fill-cell 2 Articolo: TAZ
fill-cell 2 Quantità: 60
fill-cell 2 Valore unitario: 10
keys Ctrl+S
see Il DdT 80 del 09/03/2026
press Salva così
see Salvato: Carico 6

# Return passes its date by: without it the note is the same.
keys Ctrl+N
fill Causale: ACQ
fill Cliente/fornitore: F00004
fill DdT n.: 78
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 5
fill-cell 1 Valore unitario: 20
keys Ctrl+S
see Il DdT 78 di
see è già nel carico 2
