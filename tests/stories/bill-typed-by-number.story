# Who writes a bill by hand types the invoice's number: its date, its total and the instalment of that day come with it.
today 20/04/2026
begin in emilia
choose Contabilità > Prima nota
keys Ctrl+N Ctrl+2
fill Data: 31/03/2026
fill Causale: FV
fill Cliente/fornitore: C00001
fill Documento n.: 1
fill-cell 1 Conto: 40.01.001
fill-cell 1 Imponibile: 1000
fill-cell 1 Aliquota: 22
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre
choose Vendite > Effetti
keys Ctrl+N
fill Cliente: C00001
fill Scadenza: 30/04/2026
fill-cell 1 Fattura: 1
cell 1 Data: 31/03/2026
cell 1 Totale: 1.220,00
cell 1 Rata: 610,00
field Importo: 610,00
keys Ctrl+S
see Salvato

# They come as well when the right customer is typed after it, and the day last.
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Fattura: 1
cell 1 Totale:
fill Cliente: C00001
cell 1 Rata: 1.220,00
fill Scadenza: 31/05/2026
cell 1 Rata: 610,00
field Importo: 610,00
keys Ctrl+S
see Salvato
