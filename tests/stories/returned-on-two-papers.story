# What came back once is on two papers: the office has credited it, and the driver's note takes it along; or two desks type one slip. Whoever
# comes second is asked. Crates that go to and fro are in no doubt.
today 18/03/2026
steps new
    choose Archivi > Chiudi tutte le finestre
    choose Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: #
    fill Cliente: C00002
steps back
    fill-cell 1 Articolo: MAC
    fill-cell 1 Quantità: #
steps confirm
    keys F9 Return Return Escape
    not see Da confermare
steps give up
    keys Return
    keys Escape
    press Abbandona
steps load back
    choose Archivi > Chiudi tutte le finestre
    choose Magazzino > Movimenti di magazzino
    keys Ctrl+N
    fill Causale: RESC
    fill Cliente/fornitore: C00002
    fill-cell 1 Articolo: MAC
    fill-cell 1 Quantità: #
begin in counter
choose Magazzino > Articoli

# A note had the date of another month, and nobody was asked: whoever makes the invoices is.
do new: DT
fill Cliente: C00001
fill Data: 01/02/2026
do back: -1
keys Ctrl+S
see Salvat
do new: DT
fill Cliente: C00001
do back: -1
do confirm
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
open 01/02/2026
press Modifica
fill Data: 18/03/2026
do confirm
choose Archivi > Chiudi tutte le finestre
choose Vendite > Fatturazione differita e stampa in serie
press Stampa
see MAC è anche nel DdT
picture invoices-of-returned
keys Escape

do new: FT
do back: 5
do confirm

# Credited, and credited again, fetched with other goods, or loaded
do new: NC
do back: 1
do confirm
do new: NC
do back: 1
keys Ctrl+S
see Hotel Gabbiano ha già reso MAC: è nella nota di credito 1/NC del 18/03/2026
picture returned-on-two-papers
do give up
do new: DT
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 20
fill-cell 2 Articolo: MAC
fill-cell 2 Quantità: -1
keys Ctrl+S
see viene accreditata due volte
do give up
do load back: 1
keys Ctrl+S
see ha già reso MAC
do give up

# Of two notes, another number of them is another matter.
do new: DT
fill Cliente: C00001
do back: -2
keys F9 Return Return Escape
see Da fatturare
do new: DT
fill Cliente: C00001
do back: -2
keys Ctrl+S
see è nel DdT 3 del 18/03/2026
do give up
do load back: 2
fill Cliente/fornitore: C00001
keys Ctrl+S
see ha già reso MAC
do give up

# Crates that go to and fro are in no doubt. Where they are, one answer is enough.
steps crates
    do new: DT
    fill-cell 1 Articolo: ZUC
    fill-cell 1 Quantità: #
    keys Ctrl+S
do crates: 5
see Salvat
do crates: -5
see Salvat
do crates: 5
see Salvat
do crates: -5
see Salvat
do crates: -5
see ha già reso ZUC
press Salva così
see Salvat
do crates: -5
see Salvat

# The plant that came back beside them is another matter: nobody was asked about that one.
do new: DT
fill-cell 1 Articolo: ZUC
fill-cell 1 Quantità: -5
fill-cell 2 Articolo: TAZ
fill-cell 2 Quantità: -3
keys Ctrl+S
see Salvat
do new: DT
fill-cell 1 Articolo: ZUC
fill-cell 1 Quantità: -5
fill-cell 2 Articolo: TAZ
fill-cell 2 Quantità: -3
keys Ctrl+S
see ha già reso TAZ
do give up

# Each week the warehouse loads one that is damaged. One answer is enough there, too.
steps damaged
    choose Archivi > Chiudi tutte le finestre
    choose Magazzino > Movimenti di magazzino
    keys Ctrl+N
    fill Causale: RESC
    fill Cliente/fornitore: C00002
    fill-cell 1 Articolo: TAZ
    fill-cell 1 Quantità: 4
    keys Ctrl+S
do damaged
see Salvat
do damaged
see ha già reso TAZ
press Salva così
see Salvat
do damaged
see Salvat
