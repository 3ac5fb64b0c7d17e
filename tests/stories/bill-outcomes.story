# The last mark of a bill is the one that is taken back, whichever came first.
today 04/06/2026
begin in billed
choose Contabilità > Prima nota
keys Ctrl+N
fill Causale: GIRE
fill-cell 1 Conto dare: 11.02.001
fill-cell 1 Conto avere: C00001
cell 1 Avere: 1.969,73
keys Ctrl+S
see Salvato: Registrazione 1
close
close
choose Vendite > Effetti
open 984,86
press Pagato
press Segna pagato
press Insoluto
press Segna insoluto
not see Insoluto, poi pagato
picture bill-paid-then-unpaid
press Togli esito
see togliere il segno di insoluto
press Togli il segno
grey Pagato
close
choose Contabilità > Partite
open C00001
field Saldo:
close
close

# An earlier version closed the item of one that was paid after all, without saying for which bill.
open 984,87
press Insoluto
press Segna insoluto
close
close
choose Contabilità > Partite
open C00001
press Modifica
fill-cell 3 Data: 04/06/2026
fill-cell 3 Documento n.: 1
fill-cell 3 Causale: INC
fill-cell 3 Importo: 984,87
fill-cell 3 Descrizione: incasso del  30/04/26
press Salva
field Saldo:
close
close
choose Vendite > Effetti
open 984,87
press Pagato
press Segna pagato
see Insoluto, poi pagato
press Togli esito
see togliere il segno di pagato
press Togli il segno
close
close
choose Contabilità > Partite
open C00001
field Saldo: 984,87
quit
