# Who generates a month's commissions before its invoices are made is proposed the same days again: nobody else would name them.
today 31/03/2026
steps show
    choose Archivi > Chiudi tutte le finestre
    choose #
begin in represented
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: DT
fill Cliente: C00006
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 10
keys F9 Return Return Escape
see Da fatturare
do show: Vendite > Elaborazioni > Genera le provvigioni
fill al: 31/03/2026
press Genera
press Avvia
see Provvigioni generate: 0.
keys Return
do show: Vendite > Fatturazione differita e stampa in serie
press Stampa
press Avvia
press Crea le fatture
see Fatture create: 1
keys Return
do show: Vendite > Elaborazioni > Genera le provvigioni
press Genera
press Avvia
see Provvigioni generate: 1.
