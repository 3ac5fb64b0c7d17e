# Who chooses the open item of a payment types the number on the supplier's invoice.
today 31/03/2026
begin in booked
choose Contabilità > Prima nota
keys Ctrl+N Ctrl+2
fill Causale: FA
fill Cliente/fornitore: F00004
fill Documento n.: 77
fill-cell 1 Conto: 30.01.001
fill-cell 1 Imponibile: 700
fill-cell 1 Aliquota: 22
keys Ctrl+S Ctrl+1
fill Causale: PAG
fill-cell 1 Conto dare: F00004
to-cell 1 Partita
keys F4
type 214
keys Return
cell 1 Partita: 26214
to-cell 1 Partita
keys F4
type 77
keys Return
cell 1 Partita: 2677
