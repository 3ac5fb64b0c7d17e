# What "Assegna lotti" gave doesn't say which goods they are: he is asked about what the customer has on trial, and a colleague who types the same delivery is told.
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
fill-cell 1 Quantità: 20
press Lotti…
type a1
keys Return
fill-cell 1 Quantità: 10
fill-cell 1 Scadenza: 20/06/2026
fill-cell 2 Lotto o matricola: A2
fill-cell 2 Quantità: 10
fill-cell 2 Scadenza: 20/12/2026
keys Ctrl+S
keys Ctrl+S
see Salvato
do show: Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: DT
fill Causale: VIS
fill Cliente: C00002
fill-cell 1 Articolo: CAF
fill-cell 1 Quantità: 4
press Lotti…
type a2
keys Return
keys Ctrl+S
keys F9 Return Return Escape
see Confermato
do show: Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: FT
fill Cliente: C00002
fill-cell 1 Articolo: CAF
fill-cell 1 Quantità: 7
keys Shift+F3
to-cell 1 Quantità
see lotto A1
keys Ctrl+S
row 1: In prova da lui
keys Return
see Da un altro deposito: 4 CAF
keys Return
see Salvat
do show: Magazzino > Lotti
see CAF A1 20/06/2026 7
see CAF A2 20/12/2026 6

steps sell five
    choose Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: DT
    fill Cliente: C00001
    fill-cell 1 Articolo: CAF
    fill-cell 1 Quantità: 5
    keys Shift+F3
    to-cell 1 Quantità
choose Archivi > Chiudi tutte le finestre
do sell five
see lotto A1
keys F9 Return Return Escape
quit
start again STOCKROOM
do sell five
see lotti A1, A2
keys Ctrl+S
see dello stesso giorno e con la stessa merce
