# A credit note with two slips is asked about both, and saved once they are mended.
today 31/03/2026
begin in emilia
choose Contabilità > Prima nota
keys Ctrl+N Ctrl+2
fill Data: 06/03/2026
fill Causale: FARC
fill Cliente/fornitore: F00005
fill Documento n.: 91
fill-cell 1 Conto: 31.02.007
fill-cell 1 Imponibile: 1000
fill-cell 1 Aliquota: 22
keys Ctrl+S
fill Data: 10/03/2026
fill Causale: NCAF
fill Cliente/fornitore: F00005
fill Documento n.: 92
fill Partita: 2691
fill-cell 1 Conto: 31.02.007
fill-cell 1 Imponibile: -200
fill-cell 1 Aliquota: 22
keys Ctrl+S
see segno meno
keys Alt+C
see non trattano l'IVA
keys Escape
fill Causale: NCRC
fill-cell 1 Imponibile: 200
keys Ctrl+S
see Salvato: Registrazione 3
quit
