# Five kilos of a lot are raised to the least quantity at the save: the two that it hasn't want another. What an order asks for leaves in any parts.
today 20/03/2026
begin in stockroom
choose Magazzino > Articoli
open CAF
press Modifica
press Vendita
fill Vendita minima: 12
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre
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
fill-cell 1 Quantità: 10
fill-cell 1 Scadenza: 30/06/2026
fill-cell 2 Lotto o matricola: a2
fill-cell 2 Scadenza: 31/07/2026
keys Ctrl+S Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Cliente: C00001
fill Tipo: DT
fill-cell 1 Articolo: CAF
fill-cell 1 Quantità: 5
keys F3
type a1
keys Return Ctrl+S
cell 1 Lotti: *
keys Ctrl+S
see Vuoi portare questa merce alla sua quantità minima?
press Porta al minimo
see del lotto A1 restano 10
keys F3
fill-cell 1 Quantità: 10
fill-cell 2 Lotto o matricola: a2
keys Ctrl+S Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Lotti
open A2
field Giacenza: 28

choose Archivi > Chiudi tutte le finestre
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: CAF
fill-cell 1 Quantità: 12
keys F9 Return Escape
keys F6
press Evadi
fill Tipo: DT
fill-cell 1 Quantità: 4
see La quantità minima
keys F3
type a2
keys Return Ctrl+S Ctrl+S
see Salvato
cell 1 Quantità: 4
