# The note was another shop's: yesterday's goods keep yesterday's prices, but for what the right one has terms of his own.
today 03/02/2026
begin in counter
choose Magazzino > Articoli
open TAZ
press Modifica
fill Seconda unità: SC
fill Che contiene: 12
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre
choose Vendite > Classi di sconto
keys Ctrl+N
fill Cliente/fornitore: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Prezzo netto: 180
keys Ctrl+S
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: DT
fill Cliente: C00001
fill-cell 1 Articolo: TAZ
fill-cell 1 U.m.: SC
fill-cell 1 Quantità: 3
fill-cell 2 Articolo: MAC
fill-cell 2 Quantità: 1
cell 1 Prezzo: 270,00
keys F9 Return Return Escape
see Da fatturare
choose Archivi > Chiudi tutte le finestre
quit
today 04/02/2026
start again COUNTER
steps price
    press Modifica
    fill Prezzo: #
    keys Ctrl+S
    see Salvato
    keys Escape
choose Magazzino > Articoli
open TAZ
do price: 25
open MAC
do price: 200
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
open Aurora
press Modifica
fill Cliente: C00003
not see Le condizioni sono cambiate
cell 1 Prezzo: 270,00
cell 2 Prezzo: 190,00
fill Cliente: C00002
see MAC, prezzo da 190 a 180
not see TAZ, prezzo
picture prices-of-the-right-shop
keys Return
cell 1 Prezzo: 270,00
cell 2 Prezzo: 180,00
keys Ctrl+S
see Salvato
