# A lawyer with two invoices: the bank pays each, and an ordinary transfer carries what is withheld.
today 16/05/2026
begin in professionals
choose Contabilità > Prima nota
keys Ctrl+N Ctrl+2
fill Data: 10/03/2026
fill Causale: FA
fill Cliente/fornitore: F00010
fill Documento n.: 12
fill-cell 1 Conto: 31.03.001
fill-cell 1 Imponibile: 1000
fill-cell 1 Aliquota: 22
keys Ctrl+S Return
keys Ctrl+S
keys Ctrl+1
fill Data: 10/04/2026
fill Causale: PAG
fill-cell 1 Conto dare: F00010
cell 1 Dare: 1.020,00
keys Ctrl+S Return Ctrl+S
see Salvato: Registrazione 2

keys Ctrl+2
fill Data: 20/04/2026
fill Causale: FA
fill Cliente/fornitore: F00010
fill Documento n.: 15
fill-cell 1 Conto: 31.03.001
fill-cell 1 Imponibile: 500
fill-cell 1 Aliquota: 22
keys Ctrl+S Return
keys Ctrl+S
see Salvato: Registrazione 3

# Only the withholding of the first is open: the next payment is for the second.
keys Ctrl+1
fill Data: 30/04/2026
fill Causale: PAG
fill-cell 1 Conto dare: F00010
cell 1 Partita: 2615
cell 1 Dare: 510,00
keys Ctrl+S Return Ctrl+S
see Salvato: Registrazione 4

fill Causale: GIRO
fill-cell 1 Conto dare: F00010
fill-cell 1 Conto avere: 24.02.001
cell 1 Partita: 2612
cell 1 Dare: 200,00
picture withholding-by-transfer
keys Ctrl+S
see Salvato: Registrazione 5
# Each account in a row of its own, as some prefer.
fill Causale: GIRO
fill-cell 1 Conto dare: F00010
fill-cell 1 Dare: 100
fill-cell 2 Conto avere: 24.02.001
cell 1 Partita: 2615
cell 2 Avere: 100,00
keys Ctrl+S
see Salvato: Registrazione 6
close
close
choose Contabilità > Partite
row 1: F00010 12 1.220,00
open 12
field Saldo:
choose Archivi > Chiudi tutte le finestre

# A supplier had money before his invoice. It is taken off that by hand, and he gets the rest.
choose Contabilità > Prima nota
keys Ctrl+N Ctrl+1
fill Data: 02/05/2026
fill Causale: PAG
fill-cell 1 Conto dare: F00004
fill-cell 1 Dare: 300
keys Ctrl+S
see Salvato: Registrazione 7
keys Ctrl+2
fill Data: 05/05/2026
fill Causale: FA
fill Cliente/fornitore: F00004
fill Documento n.: 88
fill-cell 1 Conto: 30.01.001
fill-cell 1 Imponibile: 1000
fill-cell 1 Aliquota: 22
keys Ctrl+S
see Salvato: Registrazione 8. Ha già 300,00 in acconto. Se è per la partita 2688, scrivila nella registrazione 7
keys Ctrl+1
fill Causale: COMP
fill-cell 1 Conto dare: F00004
fill-cell 1 Conto avere: #
cell 1 Partita: 2688
fill-cell 1 Dare: 300
fill-cell 2 Conto dare: #
fill-cell 2 Conto avere: F00004
cell 2 Partita:
fill-cell 2 Avere: 300
keys Ctrl+S
see Salvato: Registrazione 9
fill Causale: PAG
fill-cell 1 Conto dare: F00004
cell 1 Partita: 2688
cell 1 Dare: 920,00
keys Ctrl+S
see Salvato: Registrazione 10

# A payee gives money back: that pays none of her fees, and nothing is asked.
fill Causale: RIMF
fill-cell 1 Conto avere: F00010
fill-cell 1 Partita: 2615
fill-cell 1 Dare: 10
keys Ctrl+S
see Salvato: Registrazione 11

# Money that goes to her may pay one, whatever its reason says.
fill Causale: RIMC
fill-cell 1 Conto dare: F00010
fill-cell 1 Dare: 10
keys Ctrl+S
see La registrazione è salvata, e riguarda un percipiente
