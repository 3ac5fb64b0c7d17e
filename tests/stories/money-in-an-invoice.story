# Who has paid an invoice from the bank types the bank in its row, where its cost belongs. Norvo asks.
today 31/03/2026
begin in emilia
choose Contabilità > Prima nota
keys Ctrl+N Ctrl+2
fill Causale: FA
fill Cliente/fornitore: F00004
fill Documento n.: 80
fill-cell 1 Conto: 14.01.002
see non quello del denaro
keys Escape
fill-cell 1 Conto: 31.02.007
fill-cell 1 Imponibile: 300
fill-cell 1 Aliquota: 22
keys Ctrl+S
see Salvato: Registrazione 1
