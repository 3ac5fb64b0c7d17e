# Four ordered machines are on an invoice in two rows, which become five and five. Six of them are in a delivery note: they leave both rows, and come back with a question that is left.
today 31/03/2026
steps show
    choose Archivi > Chiudi tutte le finestre
    choose #
    keys Ctrl+N
    fill Cliente: C00002
steps sell
    do show: Vendite > Documenti di vendita
    fill Tipo: #
begin in counter
choose Magazzino > Articoli
do sell: DT
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 6
keys F9 Return Return Escape
see Da fatturare
do sell: DT
fill Causale: VIS
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 1
keys F9 Return Return Escape
see Confermato
do show: Ordini > Ordini clienti
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 4
keys F9 Return Escape
see Confermato
do sell: FT
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 2
fill-cell 2 Articolo: MAC
fill-cell 2 Quantità: 2
keys Ctrl+S
open Ordinata
see Salvato
press Modifica
fill-cell 1 Quantità: 5
fill-cell 2 Quantità: 5
fill-cell 3 Articolo: TAZ
fill-cell 3 Quantità: 1
keys Ctrl+S
open Del DdT 1, da fatturare
keys Return
row 1: In prova da lui
keys Escape
cell 1 Quantità: 5
cell 2 Quantità: 5
keys Ctrl+S
open Del DdT 1, da fatturare
keys Return
open In prova da lui
keys Return
see Salvato
cell 1 Quantità: 4
field Merce: 760,00
