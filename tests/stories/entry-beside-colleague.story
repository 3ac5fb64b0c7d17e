# While the windows of an entry's assets and fees are open, a colleague corrects the entry, and deletes it: they
# follow, and nothing is made of an entry that is gone.
today 31/12/2026
begin in professionals
open the network
at anna
start --client
press È la stessa
choose Contabilità > Prima nota

at server
choose Contabilità > Prima nota
keys Ctrl+N Ctrl+2
fill Data: 06/03/2026
fill Causale: FA
fill Cliente/fornitore: F00005
fill Documento n.: 91
fill-cell 1 Conto: 02.01.006
fill-cell 1 Imponibile: 10000
fill-cell 1 Aliquota: 22
keys Ctrl+S
see usa un conto di cespiti
keys Return
fill-cell 1 Descrizione: Furgone
fill-cell 1 Categoria: AM

at anna
seconds pass 5
open 91
press Modifica
fill-cell 1 Imponibile: 9000
keys Ctrl+S
keys Escape
close

at server
keys Ctrl+S
see ha cambiato la registrazione o i suoi cespiti
keys Return
cell 1 Importo: 9.000,00
fill-cell 1 Categoria: AM

at anna
press Elimina
press Elimina

at server
keys Ctrl+S
see ha eliminato questa registrazione
keys Return
fill Causale: FA
fill Cliente/fornitore: F00010
fill Documento n.: 12
fill-cell 1 Conto: 31.03.001
fill-cell 1 Imponibile: 600
fill-cell 1 Aliquota: 22
keys Ctrl+S
see riguarda un percipiente
keys Return
field Ritenuta: 120,00

at anna
seconds pass 5
keys Down
press Elimina
press Elimina

at server
keys Ctrl+S
see ha eliminato questa registrazione
keys Return
choose Archivi > Chiudi tutte le finestre
choose Contabilità > Cespiti
rows 0
choose Contabilità > Compensi a terzi
rows 0
choose Archivi > Chiudi tutte le finestre

# He deletes the invoice that she is about to pay: the refusal stands at its reference
choose Contabilità > Prima nota
keys Ctrl+N Ctrl+2
fill Causale: FA
fill Cliente/fornitore: F00004
fill Documento n.: 70
fill-cell 1 Conto: 30.01.001
fill-cell 1 Imponibile: 1000
fill-cell 1 Aliquota: 22
keys Ctrl+S Escape
at anna
choose Archivi > Chiudi tutte le finestre
choose Contabilità > Prima nota
keys Ctrl+N Ctrl+1
fill Causale: PAG
fill-cell 1 Conto dare: F00004
fill-cell 1 Conto avere: 14.01.001
fill-cell 1 Partita: 2670
fill-cell 1 Dare: 1.220,00
at server
press Elimina
press Elimina
at anna
keys Ctrl+S
see La partita non esiste
caret 1 Partita
