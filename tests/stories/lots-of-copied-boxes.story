# A box holds 10 packs from now on, where it held 12. The lot that was typed for a copy by the old ones follows: 10
# leave it, as they leave the stock.
today 20/03/2026
steps boxes of
    choose Magazzino > Articoli
    open CAF
    press Modifica
    fill Seconda unità: SC
    fill Che contiene: #
    keys Ctrl+S
    see Salvato
    choose Archivi > Chiudi tutte le finestre
begin in stockroom
do boxes of: 12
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
fill-cell 1 Scadenza: 30/06/2026
keys Ctrl+S Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Cliente: C00001
fill Tipo: DT
fill-cell 1 Articolo: CAF
fill-cell 1 U.m.: SC
fill-cell 1 Quantità: 1
keys F3
type a1
keys Return Ctrl+S
cell 1 Lotti: *
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre
do boxes of: 10
choose Vendite > Documenti di vendita
open DT
keys Ctrl+D
to-cell 1 Quantità
keys F3
type a1
keys Return Ctrl+S
cell 1 Lotti: *
keys Ctrl+S
see Le condizioni sono cambiate
keys Return
see Salvato
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Lotti
open A1
field Giacenza: 18
