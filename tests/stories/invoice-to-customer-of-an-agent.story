# An invoice was made out to a customer without an agent. Once it has the right one, his agent earns by it as by one typed straight; a slip with the customer costs her nothing.
today 31/03/2026
steps correct the customer
    press Modifica
    keys Ctrl+*
    fill Cliente: #
begin in represented
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: FT
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 2
keys F9 Return Return Escape
see Confermato
do correct the customer: C00006
keys Ctrl+S
see Cambiato solo nel documento: cliente
keys Return
see Salvato
do correct the customer: C00002
fill Cliente: C00006
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre
choose Vendite > Elaborazioni > Genera le provvigioni
press Genera
press Avvia
keys Return
choose Archivi > Chiudi tutte le finestre
choose Vendite > Stampe > Elenco delle provvigioni
press Stampa
press Avvia
printed Totale A1 | 380,00 | 5,00 | 19,00
quit
