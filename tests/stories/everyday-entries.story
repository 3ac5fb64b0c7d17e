# A bookkeeper's morning, typed by Return: each row goes beside its account, the last one is what is left.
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

# Salaries
keys Return
type STIP
keys Return
type 33.01.001
keys Return Return
type 3000
keys Return Return
type 24.02.002
keys Return
type 400
keys Return Return
type 25.02.001
keys Return
caret 3 Avere
cell 3 Avere: 2600,00
keys Return Return Return Return
see Salvato: Registrazione 3

# F24: what the bank has paid, then for what
keys Return
type F24
keys Return Return Return
caret 1 Avere
type 1500
keys Return
type 24.02.002
keys Return Return
type 400
keys Return
type 25.01.001
keys Return Return
cell 3 Dare: 1100,00
keys Return Return Return Return
see Salvato: Registrazione 4

# The amount tells the invoice; the bank has kept its costs
keys Return
type INC
keys Return
type C00002
keys Return Return
type 608,50
keys Return
type 610
keys Return
cell 1 Partita: 262
type 31.03.004
keys Return Return
cell 2 Dare: 1,50
keys Return Return Return Return
see Salvato: Registrazione 5

# Money that no invoice explains is on account with one key
keys Return
type INC
keys Return
type C00002
keys Return
type 261
keys Return
keys Shift+Tab Delete Return
type 100
keys Return Return Return Return Return
see Quale partita paga
press Continua
see Salvato: Registrazione 6

# Typed as GIRO by mistake: the amounts stay, and the invoice is found
keys Return
type GIRO
keys Return
type 14.01.001
keys Return
type C00002
keys Return
type 1220
keys Return
fill Causale: INC
cell 1 Partita: 261
cell 1 Dare: 1.220,00
fill Causale: GIRO
cell 1 Avere: 1.220,00
fill Causale: INC
keys Ctrl+S
see Salvato: Registrazione 7

# A hasty Return: the entry goes on where it was left
keys Return
type COMP
keys Return
type C00002
keys Return Return Return
type 100
keys Return
caret 2 Conto dare
keys Return Return Return
see non quadra
keys Return
caret 2 Conto dare
keys Return
type C00002
keys Return
cell 2 Avere: 100,00
