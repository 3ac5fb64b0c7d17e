# A deposit beside typed due days: they stay, so nobody is told that they were worked out again. Another customer's are.
today 31/03/2026
begin in counter
choose Contabilità > Condizioni di pagamento
keys Ctrl+N
fill Codice: P7
fill Descrizione: A giorni scelti
pick Pagamento: Ricevuta bancaria
fill Numero di rate: 2
pick Rate: A giorni indicati
keys Ctrl+S
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Cliente: C00001
fill Pagamento: P7
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 4
press Scadenze
fill-cell 1 Scadenza: 15/05/2026
fill-cell 2 Scadenza: 20/07/2026
press Spese e acconti
fill Caparra: 200
not see Le scadenze sono state ricalcolate
press Righe
fill-cell 1 Quantità: 5
fill Cliente: C00002
see Le scadenze sono state ricalcolate
