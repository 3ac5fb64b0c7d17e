# What a customer has on trial, or in a delivery note, leaves the invoice only with its save. Who leaves a later question finds the card as he typed it, and can give it to another customer.
today 31/03/2026
screen 1366 768
steps show
    choose Archivi > Chiudi tutte le finestre
    choose #
steps type
    do show: Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: #
    fill Cliente: C00002
steps order
    do show: Ordini > Ordini clienti
    keys Ctrl+N
    fill Cliente: C00002
    fill-cell 1 Articolo: #
    fill-cell 1 Quantità: 1
steps try
    do type: DT
    fill Causale: VIS
    fill-cell 1 Articolo: MAC
    fill-cell 1 Quantità: 1
    keys F9 Return Return Escape
    see DdT
begin in counter
choose Magazzino > Articoli
do try
do order: TAZ
keys F9 Return Escape
see Confermato
do type: FT
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 3
fill-cell 2 Articolo: #
fill-cell 2 Descrizione: Colore rosso
fill-cell 3 Articolo: TAZ
fill-cell 3 Quantità: 6
keys Ctrl+S
open In prova da lui
see Da un altro deposito: 1 MAC
keys Return
row 1: Ordinata, da consegnare
keys Escape
cell 1 Quantità: 3
cell 2 Descrizione: Colore rosso
cell 3 Articolo: TAZ
fill-cell 1 Quantità: 1
keys Ctrl+S
open In prova da lui
keys Return Escape
cell 1 Articolo: MAC
cell 2 Descrizione: Colore rosso
fill Cliente: C00001
keys Ctrl+S
open Altra merce
see Salvato
cell 1 Articolo: MAC
cell 3 Articolo: TAZ
grey Successivo

# The text about a machine goes with it.
do type: FT
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
fill-cell 2 Articolo: #
fill-cell 2 Descrizione: Matricola 4711
fill-cell 3 Articolo: TAZ
fill-cell 3 Quantità: 1
keys Ctrl+S
open In prova da lui
keys Return
open Altra merce
see Salvato
cell 1 Articolo: TAZ
press Successivo
cell 1 Articolo: MAC
cell 2 Descrizione: Matricola 4711
