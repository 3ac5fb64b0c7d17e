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
# its item has what it says now
press Modifica
fill-cell 1 Rata: 900
keys Ctrl+S
see premi Togli esito
fill-cell 1 Rata: 984,86
# it was the wrong one
press Togli esito
see la rata torna chiusa
press Togli il segno
grey Togli esito
picture bill-without-outcome
choose Contabilità > Partite
open C00001
field Saldo:
close
close
press Insoluto
press Segna insoluto
close
close
# the second comes back while somebody types on the item's card: both stay
choose Contabilità > Partite
open C00001
press Modifica
fill Tracciabilità: CIG 7
choose Vendite > Effetti
open 984,87
press Insoluto
press Segna insoluto
close
close
keys Ctrl+S
see Salvato
field Tracciabilità: CIG 7
cell 2 Importo: 984,86
field Saldo: 1.969,73
close
close

# The first bill is tried again by another one, which comes back too: its part is owed once.
choose Vendite > Effetti
open 984,87
keys Ctrl+D
fill Scadenza: 31/07/2026
keys Ctrl+S
close
open 31/07/2026
press Insoluto
press Segna insoluto
see La rata era ancora aperta
keys Return
close

# Then its money comes.
open 984,86
press Pagato
press Segna pagato
see Insoluto, poi pagato
close
choose Contabilità > Partite
open C00001
field Saldo: 984,87
close
close

# The mark has closed its part already: the bank's money does it no second time.
choose Contabilità > Prima nota
keys Ctrl+N
fill Causale: INC
fill-cell 1 Conto dare: 14.01.001
fill-cell 1 Conto avere: C00001
fill-cell 1 Dare: 984,86
fill-cell 1 Avere: 984,86
keys Ctrl+S
see È il suo denaro
picture bill-question
press È il suo denaro
see Salvato: Registrazione 2
close
close
choose Contabilità > Partite
open C00001
field Saldo: 984,87
close
close
choose Vendite > Effetti
open 984,86
press Togli esito
see è già in prima nota
keys Return
see Insoluto, poi pagato
close

# The other's is entered first: then the mark closes nothing twice.
choose Contabilità > Prima nota
keys Ctrl+N
fill Causale: INC
fill-cell 1 Conto dare: 14.01.001
fill-cell 1 Conto avere: C00001
fill-cell 1 Dare: 984,87
keys Ctrl+S
see Salvato: Registrazione 3
close
close
choose Vendite > Effetti
open 984,87
press Pagato
see la rata si chiude subito
press Segna pagato
close
choose Contabilità > Partite
open C00001
field Saldo:
close
close

# It was paid all the same: to take the mark back would close its part once more.
choose Vendite > Effetti
open 984,87
press Togli esito
press Togli il segno
press Togli esito
see è già in prima nota
keys Return
close

# No entry can be deleted for it any more once the item has let go of them.
choose Contabilità > Scollega le partite
fill Data dal: 01/06/2026
fill al: 30/06/2026
press Scollega
press Scollega
see Registrazioni scollegate
keys Return
choose Vendite > Effetti
open 984,86
press Togli esito
see è in un periodo chiuso o scollegato
keys Return
quit
