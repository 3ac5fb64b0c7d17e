# Goods that are exchanged for others of the same price need no invoice, and their delivery note doesn't wait for one. Beside other goods they stand on that invoice.
today 31/03/2026
steps exchange
    keys Ctrl+N
    fill Tipo: DT
    fill Data: 10/03/2026
    fill Cliente: #
    fill-cell 1 Articolo: MAC
    fill-cell 1 Quantità: 1
    fill-cell 2 Articolo: MAC
    fill-cell 2 Quantità: -1
    field Totale:
    keys F9 Return Return Escape
steps invoicing
    choose Archivi > Chiudi tutte le finestre
    choose Vendite > Fatturazione differita e stampa in serie
    fill Data delle fatture: 31/03/2026
    press Stampa
begin in counter
choose Vendite > Documenti di vendita
do exchange: C00001
see Da fatturare
do invoicing
see Non serve una fattura
picture exchanged-goods
press Annulla
press Stampa
press Continua
see Non c'è nessun documento di trasporto da fatturare
keys Return
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
open Bar Aurora
not see Da fatturare
press Cliente
field Da fatturare: No
keys Escape

# The next invoice has the first number.
do exchange: C00001
keys Ctrl+N
fill Tipo: DT
fill Data: 11/03/2026
fill Cliente: C00002
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 2
keys F9 Return Return Escape
do invoicing
see Non serve una fattura
press Continua
press Avvia
see Vuoi creare la fattura stampata, n. 1?
press Crea le fatture
see Fatture create: 1, fino alla n. 1. Documenti di trasporto fatturati: 1.
keys Return Escape
press Stampa
see Non c'è nessun documento di trasporto da fatturare
keys Return

# What was given for nothing on purpose waits for no invoice either, and nobody is asked: year's end would find it in its way.
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: DT
fill Data: 12/03/2026
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
fill-cell 1 Prezzo: 0
keys F9 Return Return Escape
see Da fatturare
do invoicing
see Non c'è nessun documento di trasporto da fatturare
keys Return
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
open 12/03/2026
not see Da fatturare
press Cliente
field Da fatturare: No
