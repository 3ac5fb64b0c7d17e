# A box is changed from 12 packs to 10 while an order, an invoice or a load of two boxes is open: it has twenty, at today's price.
today 20/03/2026
steps boxes of
    choose Magazzino > Articoli
    open TAZ
    press Modifica
    fill Seconda unità: SC
    fill Che contiene: #
    keys Ctrl+S
    see Salvato
    close
    close
steps type
    keys Ctrl+N
    fill #
    fill-cell 1 Articolo: TAZ
    fill-cell 1 U.m.: SC
    fill-cell 1 Quantità: 2
begin in counter
do boxes of: 12
choose Ordini > Ordini a fornitori
do type: Fornitore: F00004
fill-cell 1 Prezzo: 100
do boxes of: 10
cell 1 Prezzo: 100,00
keys Ctrl+S
see Salvato
field In ordine: 20
choose Archivi > Chiudi tutte le finestre
do boxes of: 12
choose Vendite > Documenti di vendita
do type: Cliente: C00002
cell 1 Prezzo: 270,00
do boxes of: 10
cell 1 Prezzo: 225,00
keys Ctrl+S
see Salvato
field Giacenza: 50
choose Archivi > Chiudi tutte le finestre
do boxes of: 12
choose Magazzino > Movimenti di magazzino
do type: Causale: ACQ
field Quantità fiscale: 24
do boxes of: 10
field Quantità fiscale: 20
choose Archivi > Chiudi tutte le finestre
press Abbandona

# So have the boxes below a row that was emptied
do boxes of: 12
choose Vendite > Documenti di vendita
do type: Cliente: C00002
fill-cell 2 Articolo: MAC
fill-cell 3 Articolo: TAZ
fill-cell 3 U.m.: SC
fill-cell 3 Quantità: 4
fill-cell 2 Articolo:
do boxes of: 10
cell 1 Prezzo: 225,00
cell 3 Prezzo: 225,00
