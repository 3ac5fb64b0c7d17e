# The wife's invoice is credited and written again for her husband. Norvo says how the boxes that she has fetched count for him, too.
today 07/09/2026
steps show
    choose Archivi > Chiudi tutte le finestre
    choose #
steps sell
    do show: Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: #
    fill Cliente: C00002
steps boxes
    fill-cell 1 Articolo: TAZ
    fill-cell 1 Quantità: #
    keys Ctrl+S
steps issue
    keys F9 Return Return Escape
    not see Da confermare
steps stock
    do show: Magazzino > Articoli
    open TAZ
    press Depositi
    cell 1 Quantità: #
begin in counter
choose Magazzino > Articoli
do sell: FT
fill Causale: RIT
do boxes: 10
do issue
do sell: DT
do boxes: 4
keys Return
see Salvato
do issue
do show: Vendite > Documenti di vendita
open FT
keys Ctrl+D
fill Tipo: NC
keys Ctrl+S
open Non torna
see Salvato
do issue
do show: Vendite > Documenti di vendita
open FT
keys Ctrl+D
fill Cliente: C00001
keys Ctrl+S
open Altra merce
see ha già ritirato 4 TAZ di questa merce
picture paid-by-the-husband
press Salva così
see Salvato
do issue
do show: Vendite > Documenti di vendita
open DT
press Modifica
fill Cliente: C00001
keys Ctrl+S
row 1: Della fattura 2, da ritirare 10 TAZ
keys Return
see Salvato
see ancora da ritirare: 6
do stock: 66
