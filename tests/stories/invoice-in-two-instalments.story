# A supplier wants the VAT now and the rest in July: the second day's amount is what the first one leaves.
today 30/04/2026
begin in emilia
choose Contabilità > Prima nota
keys Ctrl+N Ctrl+2
fill Data: 10/04/2026
fill Causale: FA
fill Cliente/fornitore: F00004
fill Documento n.: 7
fill Pagamento: BBDATA
fill-cell 1 Conto: 30.01.001
fill-cell 1 Imponibile: 1000
fill-cell 1 Aliquota: 22
press Scadenze
fill-cell 1 Importo: 220
fill-cell 2 Scadenza: 31/07/2026
cell 2 Importo: 1000,00
field Differenza:
keys Ctrl+S
see Salvato
