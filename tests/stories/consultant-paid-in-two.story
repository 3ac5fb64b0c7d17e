# A lawyer gets 500,00 of her 1.020,00 in April and the rest in May: each month has its own part of the tax to pay.
today 15/05/2026
begin in professionals
steps propose
    choose Archivi > Chiudi tutte le finestre
    choose Contabilità > Compensi a terzi
    keys Ctrl+N Ctrl+2
    fill Mese dei compensi: #
    press Proponi
choose Contabilità > Prima nota
keys Ctrl+N Ctrl+2
fill Data: 10/04/2026
fill Causale: FA
fill Cliente/fornitore: F00010
fill Documento n.: 7
fill-cell 1 Conto: 31.03.001
fill-cell 1 Imponibile: 1000
fill-cell 1 Aliquota: 22
keys Ctrl+S Return Ctrl+S
see Salvat
keys Ctrl+1
fill Data: 20/04/2026
fill Causale: PAG
fill-cell 1 Conto dare: F00010
cell 1 Dare: 1.020,00
fill-cell 1 Dare: 500
fill-cell 1 Avere: 500
keys Ctrl+S Return
picture consultant-paid-in-part
keys Ctrl+S
see Salvat

do propose: Aprile
cell 1 Ritenuta: 98,04
keys Escape
press Abbandona

choose Archivi > Chiudi tutte le finestre
choose Contabilità > Prima nota
keys Ctrl+N Ctrl+1
fill Data: 05/05/2026
fill Causale: PAG
fill-cell 1 Conto dare: F00010
cell 1 Dare: 520,00
keys Ctrl+S Return Ctrl+S
see Salvat
do propose: Maggio
cell 1 Ritenuta: 101,96
