# Ten boxes are paid, and seven fetched. What is left over at the end is credited: each box comes back once, and none can be fetched after that.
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
do boxes: 7
keys Return
see Salvato
do issue
do stock: 63

# The warehouse takes one back, and the office credits it a week later.
do sell: DT
fill Causale: RESC
do boxes: 1
row 1: Della fattura 1, da cambiare
keys Return
see Salvato
do issue
do sell: NC
do boxes: 1
row 1: Ancora qui, da ritirare 4 TAZ
open Torna dal cliente
see scrivi RIT al posto della causale RESC
keys Escape
fill Causale: RIT
keys Ctrl+S
see Salvato
do issue
do stock: 64

# Two come back, and three were never fetched.
do sell: NC
do boxes: 5
row 1: Torna solo in parte ancora qui 3 TAZ
row 2: Torna dal cliente 6 TAZ
keys Return
see Accredita qui solo ciò che torna dal cliente
keys Escape
fill-cell 1 Quantità: 2
keys Ctrl+S
row 1: Torna dal cliente
keys Return
see Salvato
do issue
do sell: NC
do boxes: 3
open Ancora qui, da ritirare
see Salvato
do issue
do stock: 66
do sell: DT
do boxes: 1
see Salvato
press Cliente
field Da fatturare: Sì
