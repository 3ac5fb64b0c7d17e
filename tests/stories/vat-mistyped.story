# VAT that is typed with a zero more would be deducted so. Norvo asks, but for the cents that suppliers round otherwise.
today 31/03/2026
begin in emilia
choose Contabilità > Prima nota
keys Ctrl+N Ctrl+2
fill Causale: FA
fill Cliente/fornitore: F00004
fill Documento n.: 80
fill-cell 1 Conto: 31.02.007
fill-cell 1 Imponibile: 1000
fill-cell 1 Aliquota: 22
fill-cell 1 IVA: 2200
keys Ctrl+S
see l'IVA sarebbe 220,00
keys Escape
fill-cell 1 IVA: 219,97
keys Ctrl+S
see Salvato: Registrazione 1
