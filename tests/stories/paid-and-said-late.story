# The clerk forgot that an invoice's boxes are still here, and writes its causal after the first were fetched. Norvo asks which delivery notes are of it: they aren't charged, and the rest is still to be fetched.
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
do boxes: 10
do issue
do sell: DT
do boxes: 4
open Altra merce
see Salvato
do issue
do sell: DT
do boxes: 1
see Salvato
do issue
do show: Vendite > Documenti di vendita
open FT
press Modifica
fill Causale: RIT
keys Ctrl+S
row 1: Del DdT 1, già ritirata 4 TAZ
row 2: Del DdT 2, già ritirata 1 TAZ
row 3: Non ha ritirato altro
picture paid-and-said-late
keys Return
row 1: Del DdT 2
open Non ha ritirato altro
see Salvato
see ancora da ritirare: 6
do stock: 65

# The other box was of the invoice, too.
do show: Vendite > Documenti di vendita
open DT 2
press Modifica
press Cliente
pick Da fatturare: No
keys Ctrl+S
row 1: Della fattura 1, da ritirare 6 TAZ
keys Return
see Salvato
do stock: 65
do sell: DT
do boxes: 2
row 1: Della fattura 1, da ritirare 5 TAZ
