# One line of the bank pays three invoices: the whole sum, then a row for each. Return leads to what is still to type.
today 31/03/2026
begin in emilia
choose Contabilità > Prima nota
keys Ctrl+N Ctrl+2
fill Causale: FV
fill Cliente/fornitore: C00002
fill Documento n.: 1
to-cell 1 Conto
type-rows 1: 40.01.001 | 1000 | 22
keys Ctrl+S Ctrl+N
fill Causale: FV
fill Cliente/fornitore: C00002
fill Documento n.: 2
to-cell 1 Conto
type-rows 1: 40.01.001 | 500 | 22
keys Ctrl+S Ctrl+N
fill Causale: FV
fill Cliente/fornitore: C00002
fill Documento n.: 3
to-cell 1 Conto
type-rows 1: 40.01.001 | 100 | 22
keys Ctrl+S

keys Ctrl+N Ctrl+1
keys Return
type INC
keys Return
caret 1 Conto avere
keys Return
caret 1 Dare
type 1952
keys Return
caret 2 Conto dare
keys Return
caret 2 Conto avere
type C00002
keys Return
caret 2 Partita
type 261
keys Return
caret 2 Avere
cell 2 Avere: 1220,00
cell 2 Dare:
keys Return
caret 3 Conto dare
keys Return
type C00002
keys Return
type 262
keys Return
cell 3 Avere: 610,00
keys Return Return
caret 4 Conto avere
type C00002
keys Return

# The last one is known by now
cell 4 Partita: 263
keys Return
cell 4 Avere: 122,00
field Sbilancio:
picture one-transfer
keys Return
keys Return Return Return
see Salvato: Registrazione 4

# The arrows stay with the amounts, whichever side they are on
keys Escape
row 4: Hotel Gabbiano
open INC
press Modifica
to-cell 4 Avere
keys Up Up Up
caret 1 Dare
keys Down
caret 2 Avere
keys Escape
close

# One line pays two suppliers: the bank proposed beside the first one goes, and takes its amount along.
steps bought from
    fill Causale: FA
    fill Cliente/fornitore: #
steps for
    fill Documento n.: 7
    fill-cell 1 Conto: 30.01.001
    fill-cell 1 Imponibile: #
    fill-cell 1 Aliquota: 22
    keys Ctrl+S
    see Salvato
keys Ctrl+N Ctrl+2
do bought from: F00004
do for: 1000
do bought from: F00005
do for: 500
keys Ctrl+1
fill Causale: PAG
fill-cell 1 Conto dare: F00004
cell 1 Avere: 1.220,00
fill-cell 1 Conto avere:
cell 1 Dare: 1.220,00
cell 1 Avere:
fill-cell 2 Conto dare: F00005
fill-cell 3 Conto avere: 14.01.001
cell 3 Avere: 1830,00
keys Ctrl+S
see Salvato

# One Return too many, and the second supplier stands where the bank does: what he gets would be owed to him again.
fill Causale: PAG
fill-cell 1 Conto dare: F00004
fill-cell 1 Dare: 100
cell 1 Avere: 100,00
fill-cell 2 Conto avere: F00005
fill-cell 2 Avere: 50
fill-cell 3 Conto dare: 14.01.001
cell 3 Dare: 50,00
keys Ctrl+S
see Chi paghi va in dare
keys Return Escape
press Abbandona
choose Archivi > Chiudi tutte le finestre

# A customer reads on his statement that each of his invoices was paid.
choose Contabilità > Scadenzari e partite
pick Prospetto: Estratto conto clienti
press Stampa
press Avvia
printed INC | Incasso | -1.220,00
