# Goods come back after their price has risen: whoever credits them finds what the customer paid.
today 20/03/2026
steps price
    choose Magazzino > Articoli
    open TAZ
    press Modifica
    fill Prezzo: #
    keys Ctrl+S
    see Salvato
    choose Archivi > Chiudi tutte le finestre
    choose Vendite > Documenti di vendita
steps take back
    keys Ctrl+N
    fill Tipo: #
    fill Cliente: C00002
    fill-cell 1 Articolo: TAZ
begin in counter
do price: 14,90
keys Ctrl+N
fill Cliente: C00002
fill Data: 10/03/2026
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 4
fill-cell 1 Sconto: 15
keys F9 Return Return Escape
see Confermato
choose Archivi > Chiudi tutte le finestre
do price: 16
do take back: NC
cell 1 Prezzo: 14,90
cell 1 Sconto: 15
see ultimo prezzo 14,90, n. 1 del 10/03/26
fill-cell 1 Quantità: 3
keys Ctrl+S
see Salvato

# Another customer has never had them, and pays today's price; the slip leaves no trace.
press Modifica
fill Cliente: C00001
see Le condizioni sono cambiate
keys Return
cell 1 Prezzo: 16,00
cell 1 Sconto:
fill Cliente: C00002
keys Return
cell 1 Prezzo: 14,90
cell 1 Sconto: 15
keys Ctrl+S
see Salvato

# Typed by hand, price and discount are those that he paid, whatever a single piece comes to.
fill-cell 1 Prezzo: 14,91
fill-cell 1 Prezzo: 14,90
keys Ctrl+S
not see Torna anche la merce?
see Salvato
keys Escape

# On a delivery note they stand below zero, beside what he buys today.
do take back: DT
cell 1 Prezzo: 16,00
fill-cell 1 Quantità: -2
cell 1 Prezzo: 14,90
cell 1 Sconto: 15
fill-cell 2 Articolo: TAZ
fill-cell 2 Quantità: 5
cell 2 Prezzo: 16,00
fill-cell 1 Quantità: 2
cell 1 Prezzo: 16,00
cell 1 Sconto:
close
press Abbandona

# The invoice took 10% off the whole document: so much less comes back.
keys Ctrl+N
fill Tipo: FT
fill Cliente: C00001
fill Sconto: 10
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
keys Ctrl+S
see Salvato
keys Escape Ctrl+N
fill Tipo: NC
fill Cliente: C00001
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
cell 1 Prezzo: 171,00
fill Sconto: 5
see Le condizioni sono cambiate
keys Return
field Imponibile: 171,00
fill Sconto: 10
keys Return
cell 1 Prezzo: 190,00

# A higher one gives back less, as for a damaged machine.
fill Sconto: 20
cell 1 Prezzo: 190,00
field Imponibile: 152,00
keys Ctrl+S
see MAC: accrediti 152,00 al posto di 171,00. Torna anche la merce?
press Torna la merce
see Salvato
keys Escape

# Whatever discount he has by now, he gets what he paid; so he does when his name was typed last.
keys Ctrl+N
fill Tipo: FT
fill Cliente: C00002
fill Sconto: 10+5
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 7
fill-cell 1 Prezzo: 42
fill-cell 1 Sconto: 3
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre
choose Archivi > Clienti e fornitori
open Hotel Gabbiano
press Modifica
press Condizioni
fill Sconto: S2
keys Ctrl+S
see Salvat
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: NC
fill Cliente: C00001
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 7
fill Cliente: C00002
keys Return
field Sconto: 10
field Imponibile: 243,83
keys Escape
press Abbandona
keys Ctrl+N
fill Tipo: DT
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: -7
field Imponibile: -243,83
keys Escape
press Abbandona

# The price of the invoice that is copied was typed: without its discount he would get more than he paid.
keys Ctrl+N
fill Tipo: FT
fill Cliente: C00001
fill Sconto: 10
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
fill-cell 1 Prezzo: 200
fill-cell 2 Articolo: TAZ
fill-cell 2 Quantità: 1
fill-cell 2 Prezzo: 20
keys F9
open Altra merce
keys Return Return Escape
keys Ctrl+D
fill Tipo: NC
fill Sconto: 5
keys Ctrl+S
see MAC: accrediti 190,00 al posto di 180,00
keys Return
not see Salvato
focus Sconto
keys Ctrl+S
press Salva così
see Salvato
press Modifica
fill Sconto: 10
keys Ctrl+S
see Salvato
quit

# A piece costs what it did in the box that he bought, though boxes have become smaller since.
begin in stockroom
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: FT
fill Cliente: C00001
fill-cell 1 Articolo: TAZ
fill-cell 1 U.m.: CF
fill-cell 1 Quantità: 2
fill-cell 1 Prezzo: 100
keys Ctrl+S
open Altra merce
see Salvato
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Articoli
open TAZ
press Modifica
fill Che contiene: 10
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: NC
fill Cliente: C00001
fill-cell 1 Articolo: TAZ
cell 1 Prezzo: 8,33
fill-cell 1 U.m.: CF
cell 1 Prezzo: 83,33
