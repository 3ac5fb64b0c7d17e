# Two purchase invoices by keys alone, and the payment of one in two parts.
today 31/03/2026
begin in emilia
choose Contabilità > Prima nota
keys Ctrl+N Ctrl+2
type 06/03/2026
keys Return
type FA
keys Return
field Registro: A1
field Protocollo: 1
type F00005
keys Return
field Pagamento: BB30
type 88
keys Return
field Data documento: 06/03/2026
keys Return
caret 1 Conto
type 31.02.005
keys Return
type 312,40
keys Return
type 22D4
keys Return
caret 2 Conto
cell 1 Nome del conto: Spese auto
cell 1 IVA: 68,73
field Totale: 381,13
keys Ctrl+S
see Salvato: Registrazione 1

# The next card is of the same type, with the last date.
field Data: 06/03/2026
type 25/03/2026
keys Return
type FA
keys Return
field Protocollo: 2
type F00004
keys Return
type 214
keys Return
type 25/03/2026
keys Return
type-rows 1: 30.01.001 | 960 | 22
type-rows 1: 30.01.001 | 1200 | 10
cell 1 IVA: 211,20
cell 2 IVA: 120,00
field Totale: 2.491,20
picture journal-invoice
keys Ctrl+PageDown
cell 1 Scadenza: 30/04/2026
cell 1 Importo: 2.491,20
picture journal-instalments
keys Ctrl+S
see Salvato: Registrazione 2

# The reason brings the bank; the supplier brings his only item, and what is left of it.
keys Ctrl+1
type 27/03/2026
keys Return
type PAG
keys Return
caret 1 Conto dare
cell 1 Conto avere: 14.01.001
type F00004
keys Return
cell 1 Partita: 26214
cell 1 Dare: 2.491,20
field Saldo in dare: -2.491,20
keys Return Return
type 1000
keys Return
cell 1 Avere: 1000,00
type 1500
keys Ctrl+S
see non quadra
keys Return
caret 1 Avere
field Sbilancio: -500,00
type 1000
keys Return
field Sbilancio:
picture journal-payment
keys Ctrl+S
see Salvato: Registrazione 3

type 31/03/2026
keys Return
type PAG
keys Return
type F00004
keys Return
cell 1 Dare: 1.491,20
cell 1 Avere: 1.491,20
field Saldo in dare: -1.491,20
field Saldo in avere: -1.000,00
keys Ctrl+I
field Saldo in dare:
field Saldo in avere:
keys Ctrl+E
field Saldo in dare: -1.491,20
field Saldo in avere: -1.000,00
keys Ctrl+S
see Salvato: Registrazione 4
close

# A stored invoice comes back as it was typed.
open Officina Belli
field Cliente/fornitore: F00005
cell 1 Imponibile: 312,40
field Totale: 381,13
field Saldo del conto: 353,64
press Modifica
fill-cell 1 Imponibile: 400
keys Ctrl+S
field Protocollo: 1
field Totale: 488,00
field Saldo del conto: 452,80
keys Ctrl+Up
field Saldo: 488,00
close
close
press Stampa…
keys Return
picture journal-print
printed 31.02.005
quit
