# Who corrects an invoice after typing its due dates hears that they have been worked out again.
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
not see Le scadenze sono state ricalcolate
press Scadenze
fill-cell 1 Scadenza: 15/05/2026
fill-cell 2 Scadenza: 20/07/2026
press Righe
fill-cell 1 Prezzo: 191
see Le scadenze sono state ricalcolate: controlla quelle scritte a mano.
press Scadenze
fill-cell 1 Scadenza: 15/05/2026
press Righe
keys Ctrl+S
press Modifica
not see Le scadenze sono state ricalcolate
fill Cliente: C00002
field Pagamento: P7
see Le scadenze sono state ricalcolate: controlla quelle scritte a mano.
