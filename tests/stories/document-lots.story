# A delivery note takes its lots with it, and lines of text under its article.
today 31/03/2026
begin in stockroom
choose Magazzino > Movimenti di magazzino
keys Ctrl+N
fill Data: 05/03/2026
fill Causale: ACQ
fill-cell 1 Articolo: CAF
fill-cell 1 Quantità: 12
to-cell 1 Quantità
press Lotti…
type a1
keys Return
fill-cell 1 Scadenza: 30/06/2026
keys Ctrl+S Ctrl+S
see Salvato
keys Escape
close

choose Vendite > Documenti di vendita
keys Ctrl+N
fill Cliente: C00001
fill Tipo: DT
fill-cell 1 Articolo: CAF
fill-cell 1 Quantità: 5
keys Ctrl+S
see I lotti non corrispondono alla quantità
keys F3
type a1
keys Return Ctrl+S
cell 1 Lotti: *
to-cell 2 Articolo
keys F7
type Tenere al riparo dalla luce e consumare entro sei mesi
keys Ctrl+S
cell 3 Descrizione: entro sei mesi
keys F9 Return Return Escape
see Da fatturare
see lotto A1
picture delivery-note

# The lot has only seven left.
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: CAF
fill-cell 1 Quantità: 8
keys F3 F4
row 1: A1 7
keys Return Return
cell 1 Quantità: 7
keys Ctrl+S

# What comes back goes into its lot.
fill-cell 2 Articolo: CAF
fill-cell 2 Quantità: -3
keys F3
type a1
keys Return
cell 1 Quantità: -3
keys Ctrl+S
cell 2 Lotti: *
# The first five were on trial, as the corrected reason says: their lot is in stock again, as they are.
choose Archivi > Chiudi tutte le finestre
press Abbandona
choose Vendite > Documenti di vendita
open DT
press Modifica
fill Causale: VIS
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Lotti
open A1
field Giacenza: 12
