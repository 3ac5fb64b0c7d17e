# INC typed in place of PAG, with a supplier's name: the bank would get what it has paid. Norvo asks.
today 29/05/2026
begin in emilia
choose Contabilità > Prima nota
keys Ctrl+N Ctrl+1
fill Data: 20/04/2026
fill Causale: INC
fill-cell 1 Conto avere: F00004
fill-cell 1 Dare: 1220
fill-cell 1 Avere: 1220
keys Ctrl+S
see Chi paghi va in dare
picture money-the-wrong-way
keys Escape
fill Causale: RIMF
keys Ctrl+S
see Salvato: Registrazione 1

# The customer and the bank in rows of their own, each on the other's side
fill Causale: INC
fill-cell 1 Conto dare: C00001
fill-cell 1 Dare: 100
fill-cell 2 Conto avere: 14.01.001
cell 2 Avere: 100,00
keys Ctrl+S
see Chi paghi va in dare
press Continua
see Salvato: Registrazione 2

# RIMC in place of INC: he would owe his invoice twice, whether it is named or not.
keys Ctrl+2
fill Causale: FV
fill Cliente/fornitore: C00002
fill Documento n.: 1
to-cell 1 Conto
type-rows 1: 40.01.001 | 1000 | 22
keys Ctrl+S Ctrl+N Ctrl+1
fill Causale: RIMC
fill-cell 1 Conto dare: C00002
fill-cell 1 Dare: 1220
keys Ctrl+S
see niente da rimborsare
keys Escape
fill-cell 1 Partita: 261
fill-cell 1 Dare: 1220
keys Ctrl+S
see niente da rimborsare
