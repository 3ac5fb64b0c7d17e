# The invoice of a till's receipt was wrong: it is credited, and the receipt invoiced once more. Its goods came back with the credit note, and leave again. An order of the same goods still awaits them.
today 12/03/2026
steps invoice
    keys Ctrl+N
    fill Cliente: C00001
    keys F5
    fill Numero dello scontrino: 8
    press Cerca
steps issue
    keys F9 Return Return Escape
    see Confermato
steps stock
    choose Archivi > Chiudi tutte le finestre
    choose Magazzino > Articoli
    open TAZ
    field Giacenza: #
    choose Archivi > Chiudi tutte le finestre
    choose Vendite > Documenti di vendita
begin in shop
choose Vendite > Documenti di vendita
do invoice
do issue
keys Ctrl+D
fill Tipo: NC
do issue
do stock: 72
do invoice
see già nella fattura 1
press Fattura così
field Totale: 48,80
keys Ctrl+S
see Salvato
do issue
do stock: 70
