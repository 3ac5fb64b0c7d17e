# A customer pays: which invoice it is, is clicked under the entry.
today 31/03/2026
begin in emilia
choose Contabilità > Prima nota
keys Ctrl+N Ctrl+2
fill Causale: FV
fill Cliente/fornitore: C00002
fill Documento n.: 1
to-cell 1 Conto
type-rows 1: 40.01.001 | 1000 | 22
keys Ctrl+S Ctrl+N
fill Causale: FV
fill Cliente/fornitore: C00002
fill Documento n.: 2
to-cell 1 Conto
type-rows 1: 40.01.001 | 500 | 22
keys Ctrl+S Ctrl+N Ctrl+1
fill Causale: INC
fill-cell 1 Conto dare: 14.01.001
fill-cell 1 Conto avere: C00002
caret 1 Partita
click 261
cell 1 Avere: 1.220,00
caret 1 Dare

# It was the other one
click 262
cell 1 Partita: 262
cell 1 Avere: 610,00
picture payment-by-mouse
keys Ctrl+S
see Salvato: Registrazione 3

# Who only looks at the entry changes nothing by a click
keys Escape
open INC
click 261
cell 1 Partita: 262
grey Salva
quit
