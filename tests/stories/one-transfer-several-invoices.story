# One line of the bank pays three invoices: the whole sum, then a row for each. Return leads to what is still to type.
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
keys Ctrl+S Ctrl+N
fill Causale: FV
fill Cliente/fornitore: C00002
fill Documento n.: 3
to-cell 1 Conto
type-rows 1: 40.01.001 | 100 | 22
keys Ctrl+S

keys Ctrl+N Ctrl+1
keys Return
type INC
keys Return
caret 1 Conto dare
keys Return
caret 1 Conto avere
keys Return
caret 1 Dare
type 1952
keys Return
caret 2 Conto dare
keys Return
caret 2 Conto avere
type C00002
keys Return
caret 2 Partita
type 261
keys Return
caret 2 Avere
cell 2 Avere: 1220,00
cell 2 Dare:
keys Return
caret 3 Conto dare
keys Return
type C00002
keys Return
type 262
keys Return
cell 3 Avere: 610,00
keys Return Return
caret 4 Conto avere
type C00002
keys Return

# The last one is known by now
cell 4 Partita: 263
keys Return
cell 4 Avere: 122,00
field Sbilancio:
picture one-transfer
keys Return
keys Return Return Return
see Salvato: Registrazione 4

# The arrows stay with the amounts, whichever side they are on
keys Escape
row 4: Hotel Gabbiano
open INC
press Modifica
to-cell 4 Avere
keys Up Up Up
caret 1 Dare
keys Down
caret 2 Avere
