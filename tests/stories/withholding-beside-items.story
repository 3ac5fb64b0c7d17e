# What is withheld from a lawyer was taken to an account of other debts, and names no invoice: it is no money that she has had, and she is still due all of hers.
today 18/05/2026
begin in professionals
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
fill Causale: GIRO
fill-cell 1 Conto dare: F00010
fill-cell 1 Conto avere: 25.02.003
fill-cell 1 Dare: 200
fill-cell 1 Avere: 200
keys Ctrl+S
press Niente
choose Archivi > Chiudi tutte le finestre
choose Contabilità > Scadenzari e partite
pick Prospetto: Scadenzario fornitori
press Stampa
press Avvia
printed Totale Avv. Laura Bianchi | 1.020,00

choose Archivi > Chiudi tutte le finestre
choose Contabilità > Prima nota
keys Ctrl+N Ctrl+1
fill Data: 05/05/2026
fill Causale: PAG
fill-cell 1 Conto dare: F00010
cell 1 Dare: 1.020,00
