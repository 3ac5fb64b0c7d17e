# Yard and counter both write down what a customer has fetched of his paid boxes: the second one hears it, also when he has fetched all.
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
do boxes: 8
do issue
do sell: DT
do boxes: 4
row 1: Della fattura 1, da ritirare 8 TAZ
keys Return
see Salvato
do issue
do sell: DT
do boxes: 4
row 1: Già nel DdT 1
row 2: Della fattura 1, da ritirare 4 TAZ
picture fetched-once-written-twice
keys Return
see Questa merce è già nel DdT 1
keys Escape

# He has come twice.
keys Ctrl+S
open Della fattura
see Salvato
do issue
do sell: DT
do boxes: 4
row 1: Già nel DdT 1
row 2: Altra merce, dal magazzino
