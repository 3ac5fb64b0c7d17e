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
keys Escape
press Abbandona

# She bills more than she was paid: April's part of the tax stays in April.
choose Archivi > Chiudi tutte le finestre
choose Contabilità > Prima nota
keys Ctrl+N Ctrl+2
fill Data: 11/04/2026
fill Causale: FA
fill Cliente/fornitore: F00010
fill Documento n.: 8
fill-cell 1 Conto: 31.03.001
fill-cell 1 Imponibile: 500
fill-cell 1 Aliquota: 22
keys Ctrl+S Return Ctrl+S
see Salvat
keys Ctrl+1
fill Data: 21/04/2026
fill Causale: PAG
fill-cell 1 Conto dare: F00010
cell 1 Dare: 510,00
keys Ctrl+S Return Ctrl+S
see Salvat
choose Archivi > Chiudi tutte le finestre
choose Contabilità > Prima nota
open 11/04/2026
press Modifica
fill-cell 1 Imponibile: 600
keys Ctrl+S
see Salvat
do propose: Aprile
cell 1 Ritenuta: 98,04
cell 2 Ritenuta: 100,00
keys Escape
press Abbandona

# So does a payment that was typed too high.
choose Archivi > Chiudi tutte le finestre
choose Contabilità > Prima nota
open 21/04/2026
press Modifica
fill-cell 1 Dare: 306
fill-cell 1 Avere: 306
keys Ctrl+S
see Salvat
do propose: Aprile
cell 2 Ritenuta: 60,00
keys Escape
press Abbandona

# Other payment terms on an invoice that was paid in part leave what the payment covers of it as it was.
choose Archivi > Chiudi tutte le finestre
choose Contabilità > Prima nota
keys Ctrl+N Ctrl+2
fill Data: 12/04/2026
fill Causale: FA
fill Cliente/fornitore: F00010
fill Documento n.: 9
fill-cell 1 Conto: 31.03.001
fill-cell 1 Imponibile: 1000
fill-cell 1 Aliquota: 22
keys Ctrl+S Return Ctrl+S
see Salvat
keys Ctrl+1
fill Data: 22/04/2026
fill Causale: PAG
fill-cell 1 Conto dare: F00010
fill-cell 1 Partita: 269
fill-cell 1 Dare: 510
fill-cell 1 Avere: 510
keys Ctrl+S Return Ctrl+S
see Salvat
do propose: Aprile
cell 3 Ritenuta: 100,00
keys Escape
press Abbandona
choose Archivi > Chiudi tutte le finestre
choose Contabilità > Prima nota
open 12/04/2026
press Modifica
fill Pagamento: BB30FM
keys Ctrl+S
see Salvat
do propose: Aprile
cell 3 Ritenuta: 100,00
