# A purchase invoice from before last year is a slip, or its VAT is deducted no more. One of last year comes late, and is.
today 10/02/2026
begin in counter
choose Contabilità > Prima nota
keys Ctrl+N Ctrl+2
fill Causale: FA
fill Cliente/fornitore: F00004
fill Documento n.: 900
fill Data documento: 20/11/2024
fill-cell 1 Conto: 30.01.001
fill-cell 1 Imponibile: 2000
fill-cell 1 Aliquota: 22
keys Ctrl+S
see prima dell'anno scorso
keys Return
focus Data documento
fill Data documento: 20/11/2025
keys Ctrl+S
see Salvato

# In January the year of before is typed by habit: the invoice would be due since then.
fill Causale: FV
fill Cliente/fornitore: C00001
fill Documento n.: 7
fill Data documento: 10/02/2025
fill-cell 1 Conto: 40.01.001
fill-cell 1 Imponibile: 100
fill-cell 1 Aliquota: 22
keys Ctrl+S
see controlla l'anno
keys Return
focus Data documento
fill Data documento: 10/02/2026
keys Ctrl+S
see Salvato
