# A bill that asks for more than its invoice, and not only the bank's costs, is a slip: the customer would pay ten times as much.
today 20/04/2026
begin in billed
choose Vendite > Effetti
open 984,87
press Modifica
fill-cell 1 Rata: 9848,70
keys Ctrl+S
see La rata supera il totale
keys Escape
fill-cell 1 Rata: 984,87
keys Ctrl+S
see Salvato
