# A day's takings, takings to be apportioned, a purchase within the Union with its mirror, and a deletion.
today 31/03/2026
begin in emilia
choose Contabilità > Prima nota
keys Ctrl+N Ctrl+4
type 10/03/2026
keys Return
type CORR
keys Return
cell 1 Conto: 40.01.003
keys Return
type 122
keys Return
type 22
keys Return
type-rows 1: 40.01.003 | 55 | 10
field Totale: 177,00
picture journal-takings
keys Ctrl+S
see Salvato: Registrazione 1

keys Ctrl+4
fill Causale: CORV
see premi Ctrl+5
keys Ctrl+5
field Causale: CORV
field Protocollo: 1
keys Return
type 300
picture journal-apportioned
keys Ctrl+S
see Salvato: Registrazione 2
field Protocollo: 2

keys Ctrl+3 Return
type FAUE
keys Return
type F00004
keys Return
press Continua
type E77
keys Return Return
type 30.01.001
keys Return
type 500
keys Return
type 22
keys Return
cell 1 IVA: 110,00
picture journal-intra-eu
keys Ctrl+S
see Salvato: Registrazione 3
see Registrazione 5
close
rows 4
picture journal-list

open INUE
field Cliente/fornitore: CUE
field Totale: 610,00
close
open CORV
field Importo con IVA: 300,00
field Descrizione: Corrispettivi
close
open CORR
cell 2 Importo con IVA: 55,00
close
press Elimina
press Elimina
rows 3
keys Ctrl+N Ctrl+4
fill Causale: CORR
field Protocollo: 1
keys Escape
press Abbandona
quit
