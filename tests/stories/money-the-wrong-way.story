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
quit

# The customer stands where the bank belongs: he would owe his invoice twice.
steps collect
    fill Causale: INC
    fill-cell 1 Conto dare: #
today 31/03/2026
begin in booked
choose Contabilità > Prima nota
keys Ctrl+N Ctrl+1
do collect: C00001
fill-cell 1 Conto avere: 14.01.001
fill-cell 1 Partita: 263
fill-cell 1 Dare: 1969,73
keys Ctrl+S
see il cliente che paga va in avere
keys Escape
do collect: 14.01.001
fill-cell 1 Conto avere: C00001
fill-cell 1 Partita: 263
keys Ctrl+S
see Salvato: Registrazione 9

# His bank takes the money back, and two euro for that.
do collect: C00001
fill-cell 1 Conto avere: 14.01.001
fill-cell 1 Partita: 263
fill-cell 1 Dare: 1971,73
keys Ctrl+S
see Salvato: Registrazione 10
