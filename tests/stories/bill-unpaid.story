# Bills that have left their invoice's item come back into it when they aren't paid.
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
press Insoluto
press Segna insoluto
grey Insoluto
close
open 984,87
press Insoluto
press Segna insoluto
close
choose Contabilità > Partite
open C00001
cell 2 Importo: 984,86
field Saldo: 1.969,73
quit
