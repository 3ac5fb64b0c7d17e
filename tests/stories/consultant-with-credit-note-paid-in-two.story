# A lawyer takes 200,00 off her invoice and is paid in two parts: each month has its own part of the tax, and the last one what the credit note gives back.
today 15/05/2026
begin in professionals
steps propose
    choose Archivi > Chiudi tutte le finestre
    choose Contabilità > Compensi a terzi
    keys Ctrl+N Ctrl+2
    fill Mese dei compensi: #
    press Proponi
steps entry
    choose Contabilità > Prima nota
    keys Ctrl+N
    keys #
do entry: Ctrl+2
fill Data: 10/04/2026
fill Causale: FA
fill Cliente/fornitore: F00010
fill Documento n.: 7
fill-cell 1 Conto: 31.03.001
fill-cell 1 Imponibile: 1000
fill-cell 1 Aliquota: 22
keys Ctrl+S Return Ctrl+S
see Salvat
choose Archivi > Chiudi tutte le finestre
do entry: Ctrl+2
fill Data: 12/04/2026
fill Causale: NCAF
fill Cliente/fornitore: F00010
fill Documento n.: 8
fill Partita: 267
fill-cell 1 Conto: 31.03.001
fill-cell 1 Imponibile: 200
fill-cell 1 Aliquota: 22
keys Ctrl+S Return Ctrl+S
see Salvat
choose Archivi > Chiudi tutte le finestre
do entry: Ctrl+1
fill Data: 20/04/2026
fill Causale: PAG
fill-cell 1 Conto dare: F00010
cell 1 Dare: 816,00
fill-cell 1 Dare: 408
fill-cell 1 Avere: 408
keys Ctrl+S Return
picture consultant-credited-and-paid-in-part
keys Ctrl+S
see Salvat
do propose: Aprile
cell 1 Ritenuta: 80,00
keys Escape
press Abbandona
choose Archivi > Chiudi tutte le finestre
do entry: Ctrl+1
fill Data: 05/05/2026
fill Causale: PAG
fill-cell 1 Conto dare: F00010
cell 1 Dare: 408,00
keys Ctrl+S Return Ctrl+S
see Salvat
do propose: Maggio
cell 1 Ritenuta: -40,00
cell 2 Ritenuta: 120,00
