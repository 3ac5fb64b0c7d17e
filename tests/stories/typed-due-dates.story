# Due dates that somebody has typed stay when the invoice is corrected; another customer hasn't agreed to them.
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
fill-cell 1 Prezzo: 200
fill Data: 30/03/2026
not see Le scadenze sono state ricalcolate
press Scadenze
cell 1 Scadenza: 15/05/2026
cell 1 Importo: 488,00
cell 2 Scadenza: 20/07/2026
cell 2 Importo: 488,00

# A third now, and the rest in July: so it is of any total, also when the card is opened again.
fill-cell 1 Importo: 325,33
fill-cell 2 Importo: 650,67
press Righe
keys Ctrl+S
press Modifica
to-cell 1 Quantità
type 8
keys Ctrl+S
see Salvat
press Scadenze
cell 1 Scadenza: 15/05/2026
cell 1 Importo: 650,66
cell 2 Scadenza: 20/07/2026
cell 2 Importo: 1.301,34

# So it is on an order.
choose Archivi > Chiudi tutte le finestre
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00001
fill Pagamento: P7
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 4
press Scadenze
fill-cell 2 Scadenza: 30/09/2026
press Righe
to-cell 1 Quantità
type 2
keys Ctrl+S
see Salvat
press Scadenze
cell 2 Scadenza: 30/09/2026
cell 2 Importo: 231,80

press Modifica
press Righe
fill Cliente: C00002
field Pagamento: P7
see Le scadenze sono state ricalcolate: controlla quelle scritte a mano.
