# Two invoices with VAT on a cash basis are collected together; a supplier is paid in part, and then it was another.
today 31/03/2026
begin in emilia
choose Contabilità > Prima nota
keys Ctrl+N Ctrl+2
fill Data: 10/03/2026
fill Causale: FVC
fill Cliente/fornitore: C00002
fill Documento n.: 1
fill-cell 1 Conto: 40.01.001
fill-cell 1 Imponibile: 700
fill-cell 1 Aliquota: 22
keys Ctrl+S
see Salvato: Registrazione 1

# The next invoice's own date follows the day that it is registered.
fill Data: 12/03/2026
fill Causale: FVC
field Data documento: 12/03/2026
fill Cliente/fornitore: C00002
fill Documento n.: 2
fill-cell 1 Conto: 40.01.001
fill-cell 1 Imponibile: 200
fill-cell 1 Aliquota: 22
keys Ctrl+S
see Salvato: Registrazione 2

keys Ctrl+1
fill Data: 20/03/2026
fill Causale: INCC
fill-cell 1 Conto avere: C00002
fill-cell 1 Partita: 261
fill-cell 2 Conto dare: 14.01.001
fill-cell 2 Conto avere: C00002
fill-cell 2 Partita: 262
cell 1 Avere: 854,00
cell 2 Avere: 244,00
field IVA esigibile: 198,00
picture cash-basis-collection
keys Ctrl+S
see Salvato: Registrazione 3

# A quarter of what one supplier asks for
keys Ctrl+2
fill Data: 16/03/2026
fill Causale: FAC
fill Cliente/fornitore: F00004
fill Documento n.: 7
fill-cell 1 Conto: 30.01.001
fill-cell 1 Imponibile: 1000
fill-cell 1 Aliquota: 22
keys Ctrl+S
see Salvato: Registrazione 4
fill Causale: FAC
fill Cliente/fornitore: F00005
fill Documento n.: 8
fill-cell 1 Conto: 30.01.001
fill-cell 1 Imponibile: 500
fill-cell 1 Aliquota: 10
keys Ctrl+S
see Salvato: Registrazione 5
keys Ctrl+1
fill Data: 23/03/2026
fill Causale: PAGC
fill-cell 1 Conto dare: F00004
cell 1 Partita: 267
fill-cell 1 Dare: 305
field IVA esigibile: 55,00
keys Ctrl+S
see Salvato: Registrazione 6
close

# It was the other one's
open 23/03/2026
press Modifica
fill-cell 1 Conto dare: F00005
cell 1 Partita: 268
cell 1 Dare: 305,00
field IVA esigibile: 27,73
keys Ctrl+S
see Salvato
close
close

choose Contabilità > IVA differita
rows 4
open 10/03/2026
field IVA: 154,00
field IVA da esigere:
cell 1 IVA: 154,00
picture cash-basis-invoice
close
