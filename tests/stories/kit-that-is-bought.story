# A kit that is bought, or goes back, is worth what its articles cost: its own prices are those of its sale.
today 31/03/2026
begin in stockroom
choose Magazzino > Articoli
keys Ctrl+N Ctrl+2
fill Codice: DUO
fill Descrizione: Tazzine
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 6
cell 1 Importo: 135,00
keys Ctrl+S
see Salvato DUO
keys Escape
close
choose Magazzino > Movimenti di magazzino
keys Ctrl+N
fill Data: 05/03/2026
fill Causale: ACQ
fill Cliente/fornitore: F00004
to-cell 1 Articolo
type DUO
keys Return
fill Quanti kit: 2
press Inserisci
cell 1 Quantità: 12
cell 1 Valore unitario:
fill-cell 1 Valore unitario: 80
keys Ctrl+S
open Altra merce
see Salvato
keys Ctrl+N Ctrl+2
fill Data: 12/03/2026
fill Causale: RESF
fill Cliente/fornitore: F00004
to-cell 1 Articolo
type DUO
keys Return
fill Quanti kit: 1
press Inserisci
cell 1 Valore unitario: 80,00
