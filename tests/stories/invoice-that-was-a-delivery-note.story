# An invoice was to be a delivery note. Whoever corrects its type reads that the ledger still has the invoice: the month's invoices would charge the goods once more.
today 31/03/2026
begin in counter
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: FT
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 2
keys F9 Return Return Escape
see Confermato
press Modifica
keys Ctrl+*
fill Tipo: DT
keys Ctrl+S
see non è più una fattura, ma la sua registrazione resta
keys Return
see Da fatturare
choose Archivi > Chiudi tutte le finestre
choose Contabilità > Prima nota
press Elimina
press Elimina
choose Archivi > Chiudi tutte le finestre
choose Vendite > Fatturazione differita e stampa in serie
press Stampa
press Avvia
press Crea le fatture
see Fatture create: 1
keys Return Escape
choose Archivi > Chiudi tutte le finestre
choose Contabilità > Partite
rows 1
quit
