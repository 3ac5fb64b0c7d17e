# A consultant with a pension fund gets a part of her money: what is taxable and what isn't make that part to the cent, and nobody is asked about it.
today 18/05/2026
begin in professionals
choose Contabilità > Prima nota
keys Ctrl+N Ctrl+2
fill Data: 10/04/2026
fill Causale: FA
fill Cliente/fornitore: F00010
fill Documento n.: 7
fill-cell 1 Conto: 31.03.001
fill-cell 1 Imponibile: 1248
fill-cell 1 Aliquota: 22
keys Ctrl+S Return
fill Imponibile: 1200
fill Non imponibile: 48
keys Ctrl+S
see Salvat
keys Ctrl+1
fill Data: 05/05/2026
fill Causale: PAG
fill-cell 1 Conto dare: F00010
fill-cell 1 Dare: 600
keys Ctrl+S Return Ctrl+S
see Salvat
choose Archivi > Chiudi tutte le finestre
choose Contabilità > Compensi a terzi
open 05/05/2026
field Compenso: 583,83
field Imponibile: 561,38
field Non imponibile: 22,45
field Totale: 583,83
press Modifica
fill Certificato nel: 2027
keys Ctrl+S
see Salvat
