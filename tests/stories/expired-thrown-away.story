# What has expired is thrown away: a correction of the stock takes it from its own lot. The fresh one was emptied, and couldn't be sold any more.
steps unload
    keys Ctrl+N Ctrl+2
    fill Data: 31/03/2026
    fill Causale: #
    fill-cell 1 Articolo: CAF
    fill-cell 1 Quantità: 5
    keys Shift+F3
today 31/03/2026
begin in stockroom
choose Magazzino > Movimenti di magazzino
keys Ctrl+N
fill Data: 05/03/2026
fill Causale: ACQ
fill-cell 1 Articolo: CAF
fill-cell 1 Quantità: 10
press Lotti…
fill-cell 1 Lotto o matricola: GONE
fill-cell 1 Quantità: 4
fill-cell 1 Scadenza: 30/03/2026
fill-cell 2 Lotto o matricola: FRESH
fill-cell 2 Quantità: 6
fill-cell 2 Scadenza: 30/06/2026
keys Ctrl+S Ctrl+S
see Salvato
do unload: CONS
see lotto FRESH
keys Escape
press Abbandona
do unload: RETS
see lotti GONE, FRESH

# They were sold, after all
fill Causale: VEN
to-cell 1 Quantità
see lotto FRESH

# So it goes back to its supplier, by a movement as by a delivery note
fill Causale: RESF
to-cell 1 Quantità
see lotti GONE, FRESH
keys Escape
press Abbandona
keys Escape
close
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: DT
fill Cliente: F00004
fill-cell 1 Articolo: CAF
fill-cell 1 Quantità: 4
keys Shift+F3
see lotto GONE
