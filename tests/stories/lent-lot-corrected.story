# Four pieces of a lot are lent, and the note is corrected: the lot still has the ten that it had, and no more.
today 31/03/2026
screen 1366 768
steps show
    choose Archivi > Chiudi tutte le finestre
    choose #
begin in stockroom
choose Magazzino > Movimenti di magazzino
keys Ctrl+N
fill Data: 05/03/2026
fill Causale: ACQ
fill-cell 1 Articolo: CAF
fill-cell 1 Quantità: 10
press Lotti…
type a1
keys Return
fill-cell 1 Scadenza: 30/06/2026
keys Ctrl+S
keys Ctrl+S
see Salvato
do show: Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: DT
fill Cliente: C00002
fill Causale: VIS
fill-cell 1 Articolo: CAF
fill-cell 1 Quantità: 4
press Lotti…
type a1
keys Return
keys Ctrl+S
see lotto A1
keys Ctrl+S
see Salvat
press Modifica
fill-cell 1 Quantità: 14
press Lotti…
fill-cell 1 Quantità: 14
see Il lotto non ha questa quantità
