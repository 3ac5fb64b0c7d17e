# Who says no to a question about what he has typed has the entry as it was.
today 31/03/2026
begin in billed
choose Contabilità > Piano dei conti
open 30.01.001
press Modifica
pick Movimenti: Solo in dare
keys Ctrl+S
choose Archivi > Chiudi tutte le finestre

# A payment keeps its invoice and its amounts
choose Contabilità > Prima nota
keys Ctrl+N Ctrl+1
fill Causale: INC
fill-cell 1 Conto dare: 14.01.001
fill-cell 1 Conto avere: C00001
cell 1 Partita: 263
cell 1 Avere: 1.969,73
fill-cell 1 Conto avere: 30.01.001
see non corrisponde alla colonna
keys Return
caret 1 Conto avere
cell 1 Conto avere: C00001
cell 1 Partita: 263
cell 1 Dare: 1.969,73
cell 1 Avere: 1.969,73
# who goes on has the other account, without the invoice
fill-cell 1 Conto avere: 30.01.001
press Continua
cell 1 Conto avere: 30.01.001
cell 1 Partita:
keys Escape
press Abbandona

# A sale keeps its VAT
keys Ctrl+N Ctrl+2
fill Causale: FV
fill Cliente/fornitore: C00001
to-cell 1 Conto
type-rows 1: 40.01.001 | 1000 | 22
fill-cell 1 Aliquota: 10I
see ma non è un acquisto
keys Return
cell 1 Aliquota: 22
cell 1 IVA: 220,00
keys Escape
press Abbandona
quit

# A purchase keeps the terms and the account of its supplier
begin in european
choose Archivi > Clienti e fornitori
open F00005
press Modifica
press Condizioni
fill Pagamento: CONT
press Contabilità
fill Conto collegato: 31.03.004
keys Ctrl+S
choose Archivi > Chiudi tutte le finestre
choose Contabilità > Prima nota
keys Ctrl+N Ctrl+2
fill Causale: FARM
fill Cliente/fornitore: F00005
fill Cliente/fornitore: F00006
see è di un altro paese
press Annulla
field Cliente/fornitore: F00005
field Pagamento: CONT
cell 1 Conto: 31.03.004
keys Escape
press Abbandona
quit
