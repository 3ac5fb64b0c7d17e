# An order is confirmed months before its machine is delivered: the days of payment count from the invoice, and the paper names none but those that somebody has typed.
today 31/03/2026
steps order
    choose Archivi > Chiudi tutte le finestre
    choose Ordini > Ordini clienti
    keys Ctrl+N
    fill Cliente: C00002
    fill Pagamento: #
    fill Consegna il: 20/06/2026
    fill-cell 1 Articolo: MAC
    fill-cell 1 Quantità: 2
begin in counter
choose Ordini > Ordini clienti
do order: BB30
keys F9 Return
printed Bonifico 30 giorni data fattura
printed 20/06/2026
not printed Scadenze
not printed 30/04/2026
keys Escape
see Confermato
do order: BBDATA
fill-cell 1 Quantità: 3
press Scadenze
fill-cell 1 Scadenza: 31/07/2026
keys F9 Return
printed 31/07/2026 | 695,40
