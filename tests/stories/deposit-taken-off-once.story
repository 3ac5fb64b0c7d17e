# An order is delivered in two parts, and each invoice takes off its part of the deposit. The second one reads that part alone, and the customer's next invoices nothing, also where goods came back.
today 31/03/2026
steps shut
    choose Archivi > Chiudi tutte le finestre
steps collect
    do shut
    choose Contabilità > Prima nota
    keys Ctrl+N Ctrl+1
    fill Causale: INC
    fill-cell 1 Conto avere: C00002
    fill-cell 1 Partita: #
steps the sum of
    fill-cell 1 Dare: #
    keys Ctrl+S
    see Salvato
    do shut
steps deliver one of
    choose Ordini > Ordini clienti
    open #
    keys F6
    press Evadi
    fill Tipo: FT
    fill-cell 1 Quantità: 1
    keys F9 Return Return Escape
    see Confermato
steps new
    choose Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: #
    fill Cliente: C00002
begin in counter
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 2
press Spese e acconti
fill Caparra: 300
keys F9 Return Escape
do collect:
do the sum of: 300
do deliver one of: Gabbiano
see Ha già 231,80 in acconto. Se è per la partita 261
do shut
do deliver one of: Gabbiano
see Ha già 68,20 in acconto. Se è per la partita 262
do shut
do new: FT
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 2
keys F9 Return Return Escape
see Confermato
not see in acconto
do collect: 262
do the sum of: 163,60

do new: NC
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
keys F9 Return Return Escape
do shut
do new: FT
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 20
keys F9 Return
see confermi?
not see in acconto
