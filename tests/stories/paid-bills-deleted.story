# Who deletes the bills that are paid reads whose money isn't entered yet: their customers would be reminded of it.
steps mark
    choose Vendite > Effetti
    open #
    press Pagato
    press Segna pagato
    choose Archivi > Chiudi tutte le finestre
steps delete paid bills
    choose Vendite > Effetti e file RiBa
    pick Solo i pagati, per eliminarli: Sì
    press Stampa
    press Avvia
today 31/03/2026
begin in billed
choose Vendite > Effetti e file RiBa
pick Stampa: File RiBa
file ~/riba.txt
press Stampa
press Avvia
press Segna
quit

today 04/06/2026
start again BILLED
do mark: 984,87
do mark: 984,86
do delete paid bills
see non è ancora in prima nota
see 30/04/26, Bar Aurora: 984,87
see 31/05/26, Bar Aurora: 984,86
press Lascia così
choose Archivi > Chiudi tutte le finestre

choose Contabilità > Prima nota
keys Ctrl+N Ctrl+1
fill Causale: INC
fill-cell 1 Conto dare: 14.01.001
fill-cell 1 Conto avere: C00001
cell 1 Avere: 984,87
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre
do delete paid bills
not see 30/04/26, Bar Aurora
see 31/05/26, Bar Aurora: 984,86
press Lascia così
