# What the schedule of suppliers asks for a consultant is hers: the tax withheld from her isn't, whether or not an entry has carried it to the tax office.
today 18/05/2026
begin in professionals
steps schedule
    choose Archivi > Chiudi tutte le finestre
    choose Contabilità > Scadenzari e partite
    pick Prospetto: #
    press Stampa
    press Avvia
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
fill Data: 20/04/2026
fill Causale: FA
fill Cliente/fornitore: F00004
fill Documento n.: 300
fill-cell 1 Conto: 30.01.001
fill-cell 1 Imponibile: 100
fill-cell 1 Aliquota: 22
keys Ctrl+S
see Salvat

do schedule: Scadenzario fornitori
picture of page consultant-schedule
printed Totale Avv. Laura Bianchi | 1.020,00
printed Totale generale | 1.142,00
do schedule: Scadenzario fornitori per banca
printed 1.142,00
do schedule: Scadenzario fornitori per data
printed 1.020,00

# A part of it is paid, then the rest.
choose Archivi > Chiudi tutte le finestre
choose Contabilità > Prima nota
keys Ctrl+N Ctrl+1
fill Data: 05/05/2026
fill Causale: PAG
fill-cell 1 Conto dare: F00010
fill-cell 1 Dare: 500
keys Ctrl+S Return Ctrl+S
see Salvat
do schedule: Scadenzario fornitori
printed Totale Avv. Laura Bianchi | 520,00
choose Archivi > Chiudi tutte le finestre
choose Contabilità > Prima nota
keys Ctrl+N Ctrl+1
fill Data: 06/05/2026
fill Causale: PAG
fill-cell 1 Conto dare: F00010
cell 1 Dare: 520,00
keys Ctrl+S Return Ctrl+S
see Salvat
do schedule: Scadenzario fornitori
not printed F00010
printed Totale generale | 122,00

# The tax of the next one, which she gets in two parts, is carried before she is paid: hers stays hers.
choose Archivi > Chiudi tutte le finestre
choose Contabilità > Prima nota
keys Ctrl+N Ctrl+2
fill Data: 10/05/2026
fill Causale: FA
fill Cliente/fornitore: F00010
fill Documento n.: 8
fill Pagamento: RB3060
fill-cell 1 Conto: 31.03.001
fill-cell 1 Imponibile: 500
fill-cell 1 Aliquota: 22
keys Ctrl+S Return Ctrl+S
see Salvat
keys Ctrl+1
fill Causale: GIRO
fill-cell 1 Conto dare: F00010
fill-cell 1 Conto avere: 24.02.001
cell 1 Dare: 200,00
keys Ctrl+S
see Salvat
fill Causale: GIRO
fill-cell 1 Conto dare: F00010
fill-cell 1 Conto avere: 24.02.001
cell 1 Partita: 268
cell 1 Dare: 100,00
keys Ctrl+S
see Salvat
do schedule: Scadenzario fornitori
printed 30/06/2026 | 8 | 1 | 610,00 | 255,00
printed 31/07/2026 | 8 | 2 | 610,00 | 255,00
printed Totale Avv. Laura Bianchi | 510,00
