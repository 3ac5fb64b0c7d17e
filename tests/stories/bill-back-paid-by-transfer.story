# A bill came back, and its customer pays it by transfer: that amount is proposed, with the bank's costs, and not
# that of the next bill, which the bank still has. Who took that one reminded him of what he had paid.
steps money
    choose Archivi > Chiudi tutte le finestre
    choose Contabilità > Prima nota
    keys Ctrl+N Ctrl+1
    fill Causale: #
today 31/03/2026
begin in billed
choose Vendite > Effetti e file RiBa
pick Stampa: File RiBa
file ~/riba.txt
press Stampa
press Avvia
press Segna
quit

today 08/05/2026
start again BILLED
choose Contabilità > Prima nota
do money: INC
fill Data: 30/04/2026
fill-cell 1 Conto avere: C00001
cell 1 Avere: 984,87
keys Ctrl+S
see Salvato
do money: INSO
fill Data: 04/05/2026
fill-cell 1 Conto dare: C00001
fill-cell 1 Partita: 263
fill-cell 1 Dare: 992,87
fill-cell 1 Avere: 992,87
keys Ctrl+S
see Salvato
# The bank's entry alone tells it, too
do money: INC
fill Data: 08/05/2026
fill-cell 1 Conto avere: C00001
cell 1 Avere: 992,87
keys Escape
press Abbandona
choose Archivi > Chiudi tutte le finestre
choose Vendite > Effetti
open 30/04/2026
press Insoluto
press Segna insoluto
do money: INC
fill Data: 08/05/2026
fill-cell 1 Conto avere: C00001
cell 1 Avere: 992,87
keys Ctrl+S
see Salvato
do money: INC
fill Data: 08/05/2026
fill-cell 1 Conto avere: C00001
cell 1 Avere: 984,86
