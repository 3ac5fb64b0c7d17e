# October's order has the cups at 18,00 less 5 %, November's at 20,00, December's at 21,00. Who copies a delivery note for the next order delivers it at that one's terms and with its references,
# unless she types another price in the copy
today 05/10/2026
steps order at
    choose Archivi > Chiudi tutte le finestre
    choose Ordini > Ordini clienti
    keys Ctrl+N
    fill Cliente: C00002
    fill Vostro ordine: PO #
    fill-cell 1 Articolo: TAZ
    fill-cell 1 Quantità: 12
    fill-cell 1 Prezzo: #
steps confirm
    keys F9 Return Escape
    see Confermato
begin in counter
choose Magazzino > Articoli
do order at: 18
fill-cell 1 Sconto: 5
do confirm
keys F6 Return
keys F9 Return Return Escape
see Da fatturare
do order at: 20
do confirm
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
open Gabbiano
cell 1 Prezzo: 18,00
keys Ctrl+D Ctrl+S
see Ordine 2
keys Return
see Salvat
cell 1 Prezzo: 20,00
cell 1 Sconto:
press Riferimenti
field Vostro ordine: PO 20
press Righe
keys F9 Return Return Escape
see Da fatturare
do order at: 21
do confirm
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
open Gabbiano
keys Ctrl+D
fill-cell 1 Prezzo: 17
keys Ctrl+S
see Ordine 3
keys Return
see Salvat
cell 1 Prezzo: 17,00
