# The journal helps who types without looking up: what an entry lacks is asked for, and it counts where he thinks.
today 28/12/2026
begin in european
choose Contabilità > Prima nota

# Without a currency, a purchase from the Union is typed like any other
keys Ctrl+N Ctrl+3
type 10/03/2026
keys Return
type FAUE
keys Return
type F00006
keys Return
type 12
keys Return Return
type-rows 1: 30.01.001 | 1000 | 22
cell 1 Imponibile: 1.000,00
field Totale: 1.220,00
picture union-purchase
keys Ctrl+S
see Salvato: Registrazione 1

# An invoice without a number is asked for it
keys Ctrl+2
fill Causale: FV
fill Cliente/fornitore: C00001
to-cell 1 Conto
type-rows 1: 40.01.001 | 100 | 22
keys Ctrl+S
see Manca il numero del documento
keys Return
focus Documento n.
type 7
keys Ctrl+S
see Salvato: Registrazione 3

# What a payment frees of the VAT follows it, and isn't in the way
keys Ctrl+1
type 28/12/2026
keys Return
type INCC
keys Return
caret 1 Conto avere
keys Escape
press Abbandona

# One purchase, two assets: corrected, they can wait
keys Ctrl+N Ctrl+2
fill Causale: FA
fill Cliente/fornitore: F00005
fill Documento n.: 91
to-cell 1 Conto
type-rows 1: 02.01.006 | 10000 | 22
keys Ctrl+S
press Nuovi cespiti
fill-cell 1 Descrizione: Furgone
fill-cell 1 Categoria: AM
fill-cell 1 Importo: 6000
fill-cell 2 Descrizione: Rimorchio
fill-cell 2 Categoria: AM
fill-cell 2 Importo: 4000
cell 2 Conto: 02.01.006
keys Ctrl+S
see Salvato: Registrazione 4
close
open 91
press Modifica
fill-cell 1 Imponibile: 12000
keys Ctrl+S
cell 1 Conto: 02.01.006
cell 1 Nome della categoria: Automezzi
picture assets-corrected
press Annulla
see in tutto 10.000,00, mentre il suo importo è 12.000,00
keys Return
see Salvato: Registrazione 4
choose Archivi > Chiudi tutte le finestre

# No book is closed for days that still come, in whatever order one asks for it
choose Contabilità > Stampa dei registri IVA
pick Stampa definitiva: Sì
fill al: 31/12/2026
field al: 30/11/2026
close
quit

# A January entry before the new year is open
today 12/01/2027
start again EUROPEAN
choose Contabilità > Prima nota
keys Ctrl+N Ctrl+1
fill Data: 12/01/2027
fill Causale: GIRO
fill-cell 1 Conto dare: 14.01.001
fill-cell 1 Conto avere: 20.01.001
fill-cell 1 Dare: 600
keys Ctrl+S
see la registrazione conterà nel 2026
picture year-not-open
keys Return
focus Data
keys Ctrl+S
press Salva così
see Salvato: Registrazione 5
close
row 5: 12/01/2027 GIRO Esercizio 2026
picture journal-year-apart

# One that is corrected to another day of January is asked about too
open 12/01/2027
press Modifica
fill Data: 11/01/2027
keys Ctrl+S
see la registrazione conterà nel 2026
keys Return
keys Escape
press Abbandona
close
