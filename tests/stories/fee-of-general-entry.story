# A receipt without VAT is booked in a general entry, and becomes a fee of the entry's day.
today 16/05/2026
begin in professionals
choose Contabilità > Prima nota
keys Ctrl+N Ctrl+1
fill Data: 10/04/2026
fill Causale: GIRO
fill-cell 1 Conto dare: 31.03.001
fill-cell 1 Conto avere: F00010
fill-cell 1 Dare: 500
keys Ctrl+S
picture fee-general-question
keys Return
see Lavoro autonomo abituale
field del: 10/04/2026
field Anno di rif.: 2026
field Ritenuta: 100,00
keys Ctrl+S
see Salvato: Registrazione 1

# Of several rows no fee can be told.
fill Causale: GIRO
fill-cell 1 Conto dare: 31.03.001
fill-cell 1 Conto avere: F00010
fill-cell 1 Dare: 50
fill-cell 2 Conto dare: 31.03.001
fill-cell 2 Conto avere: F00010
fill-cell 2 Dare: 60
keys Ctrl+S
press Registra un compenso
see una sola riga
keys Return
see Salvato: Registrazione 2

choose Contabilità > Elenco dei compensi
press Stampa
press Avvia
printed Totale Aprile 2026 | 500,00 | 500,00 | 100,00 | 400,00
close

# She had money before her next receipt came: its fee is paid by that.
choose Contabilità > Prima nota
keys Ctrl+N Ctrl+1
fill Data: 05/05/2026
fill Causale: PAG
fill-cell 1 Conto dare: F00010
fill-cell 1 Conto avere: 14.01.001
fill-cell 1 Dare: 240
keys Ctrl+S
press Niente
fill Data: 10/05/2026
fill Causale: GIRO
fill-cell 1 Conto dare: 31.03.001
fill-cell 1 Conto avere: F00010
fill-cell 1 Dare: 300
keys Ctrl+S
press Registra un compenso
field Ritenuta: 60,00
keys Ctrl+S
cell 1 Pagato: No
cell 2 Netto: 240,00
cell 2 Pagato: Sì
cell 2 Pagato il: 05/05/2026
picture fee-paid-before
keys Ctrl+S
see Salvato: Registrazione 4
