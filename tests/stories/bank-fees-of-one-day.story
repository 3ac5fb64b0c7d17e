# The bank takes the same fee for each transfer. Who goes on with them after a new start of the program is asked once whether they are several, and not at each.
today 31/03/2026
steps fee
    choose Contabilità > Prima nota
    keys Ctrl+N Ctrl+1
    fill Causale: SPBA
    fill-cell 1 Conto dare: 25.02.003
    fill-cell 1 Conto avere: 14.02.001
    fill-cell 1 Dare: 1,50
    keys Ctrl+S
begin in counter
do fee
see Salvato
do fee
see Salvato
do fee
see Salvato
quit
start again COUNTER
do fee
see tra gli stessi conti
press Salva così
see Salvato
do fee
see Salvato
do fee
see Salvato
