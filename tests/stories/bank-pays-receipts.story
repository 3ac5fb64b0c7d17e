# The bank pays the receipts of a list: each row has the amount of the next one that it had, not all that is left of the invoice.
steps close
    choose Archivi > Chiudi tutte le finestre
steps entry under
    choose Contabilità > Prima nota
    keys Ctrl+N Ctrl+1
    fill Causale: #
steps give up
    keys Escape
    press Abbandona
    do close
steps mark
    choose Vendite > Effetti
    open #
today 31/03/2026
begin in billed
do entry under: INC
fill-cell 1 Conto dare: 14.01.001
fill-cell 1 Conto avere: C00001
cell 1 Partita: 263
cell 1 Avere: 1.969,73
do give up
choose Vendite > Effetti e file RiBa
pick Stampa: File RiBa
file ~/riba.txt
press Stampa
press Avvia
press Segna
quit

today 04/06/2026
start again BILLED
do entry under: INC
fill-cell 1 Conto dare: 14.02.001
fill-cell 1 Conto avere: C00001
cell 1 Avere: 1.969,73
fill-cell 1 Conto dare: 14.01.001
cell 1 Avere: 984,87
cell 1 Dare: 984,87
fill-cell 2 Conto dare: 14.01.001
fill-cell 2 Conto avere: C00001
cell 2 Partita: 263
cell 2 Avere: 984,86
do give up

# A bank that gives one sum for all may stand on a row of its own.
do entry under: INC
fill-cell 1 Conto dare: #
fill-cell 1 Conto avere: C00001
cell 1 Avere: 984,87
fill-cell 2 Conto dare: #
fill-cell 2 Conto avere: C00001
cell 2 Avere: 984,86
fill-cell 3 Conto dare: 14.01.001
cell 3 Dare: 1.969,73
do give up

# Both are marked as paid before anybody enters their money.
do mark: 984,87
press Pagato
press Segna pagato
do close
do mark: 984,86
press Pagato
press Segna pagato
do close
do entry under: INC
fill-cell 1 Conto dare: 14.01.001
fill-cell 1 Conto avere: C00001
cell 1 Avere: 984,87
keys Ctrl+S
see Salvato
do close
do entry under: INC
fill-cell 1 Conto dare: 14.01.001
fill-cell 1 Conto avere: C00001
cell 1 Avere: 984,86
keys Ctrl+S
see Salvato
do close
choose Contabilità > Partite
open C00001
field Saldo:
quit
