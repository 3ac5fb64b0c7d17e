# The server is away, and then started anew, while she types the asset of an invoice: it is written as she typed it.
today 31/12/2026
begin in professionals
open the network
at anna
start --client
press È la stessa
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
at server
kill
at anna
keys Ctrl+S
see Il collegamento con il server è interrotto
keys Return
cell 1 Descrizione: Furgone
at server
start again PROFESSIONALS
at anna
seconds pass 10
keys Ctrl+S
not see un altro utente
choose Archivi > Chiudi tutte le finestre
choose Contabilità > Cespiti
row 1: Furgone
