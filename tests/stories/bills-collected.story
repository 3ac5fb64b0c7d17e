# One line of the bank's statement collects the bills of two invoices, whose VAT waits for that money.
today 31/03/2026
begin in emilia
choose Contabilità > Prima nota
keys Ctrl+N Ctrl+2
fill Causale: FVC
fill Cliente/fornitore: C00002
fill Documento n.: 1
to-cell 1 Conto
type-rows 1: 40.01.001 | 1000 | 22
keys Ctrl+S
keys Ctrl+N
fill Causale: FVC
fill Cliente/fornitore: C00002
fill Documento n.: 2
to-cell 1 Conto
type-rows 1: 40.01.001 | 500 | 22
keys Ctrl+S
keys Ctrl+N Ctrl+1
fill Causale: GIRE
fill-cell 1 Conto dare: 11.02.001
fill-cell 1 Conto avere: C00002
fill-cell 1 Partita: 261
fill-cell 2 Conto dare: 11.02.001
fill-cell 2 Conto avere: C00002
fill-cell 2 Partita: 262
keys Ctrl+S
see Salvato: Registrazione 3
keys Ctrl+N
fill Causale: INCC
fill-cell 1 Conto dare: 14.01.001
fill-cell 1 Conto avere: 11.02.001
to-cell 1 Partita
keys F4
picture bills-waiting
row 1: 1.220,00
keys Return
fill-cell 1 Dare: 1220
fill-cell 1 Avere: 1220
fill-cell 2 Conto dare: 14.01.001
fill-cell 2 Conto avere: 11.02.001
fill-cell 2 Partita: 262
fill-cell 2 Dare: 305
fill-cell 2 Avere: 305
field IVA esigibile: 275,00
picture bills-collected
keys Ctrl+S
see Salvato: Registrazione 4
quit
