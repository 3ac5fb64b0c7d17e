# Entries that documents made open on the card. An invoice is collected; one credit note is refunded, another is set
# against an invoice.
today 31/03/2026
begin in counter
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Cliente: C00002
fill Data: 12/03/2026
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 4
fill-cell 1 Sconto: 10+5
fill-cell 2 Articolo: TAZ
fill-cell 2 Quantità: 12
fill-cell 2 Sconto: 10+5
fill-cell 3 Articolo: ZUC
fill-cell 3 Quantità: 10
fill-cell 3 Sconto: 5
press Spese e acconti
fill Trasporto: 15
keys F9 Return Return Escape
see Confermato
close
close

choose Contabilità > Prima nota
open Hotel Gabbiano
field Causale: FV
field Protocollo: 1
field Cliente/fornitore: C00002
field Totale: 1.364,39
keys Ctrl+N Ctrl+1
type 16/03/2026
keys Return
type INC
keys Return
cell 1 Conto dare: 14.01.001
caret 1 Conto avere
type C00002
keys Return
cell 1 Partita: 261
cell 1 Dare: 1.364,39
cell 1 Avere: 1.364,39
keys Ctrl+S
see Salvato: Registrazione 2

keys Ctrl+2
fill Causale: NCV
fill Cliente/fornitore: C00002
fill Documento n.: 1/NC
type-rows 1: 16/03/2026
type-rows 1: 40.01.001 | 162,45 | 22
field Totale: 198,19
keys Ctrl+S
see Salvato: Registrazione 3

# The refund: the settled invoice no longer counts as open.
keys Ctrl+1
fill Causale: RIMC
fill-cell 1 Conto dare: C00002
cell 1 Partita: 261/NC
cell 1 Dare: 198,19
field Saldo in dare: -198,19
keys Ctrl+S
see Salvato: Registrazione 4

keys Ctrl+2
fill Causale: FV
fill Cliente/fornitore: C00002
fill Documento n.: 2
type-rows 1: 16/03/2026
type-rows 1: 40.01.001 | 500 | 22
keys Ctrl+S
fill Causale: NCV
fill Cliente/fornitore: C00002
fill Documento n.: 2/NC
type-rows 1: 16/03/2026
type-rows 1: 40.01.001 | 100 | 22
keys Ctrl+S
see Salvato: Registrazione 6

# Of two open items only one has something to give back.
keys Ctrl+1
fill Causale: COMP
fill-cell 1 Conto dare: C00002
cell 1 Partita: 262/NC
cell 1 Residuo: 610,00
cell 2 Residuo: -122,00
fill-cell 1 Conto avere: #
fill-cell 1 Partita: 269
see La partita non esiste
fill-cell 1 Partita: 262/NC
cell 1 Dare: 122,00
fill-cell 2 Conto dare: #
fill-cell 2 Conto avere: C00002
to-cell 2 Partita
keys F4
rows 4
picture journal-items
keys Return
cell 2 Partita: 262
keys Return
cell 2 Avere: 122,00
field Sbilancio:
picture journal-netting
keys Ctrl+S
see Salvato: Registrazione 7

fill Causale: INC
fill-cell 1 Conto avere: C00002
cell 1 Partita: 262
cell 1 Avere: 488,00
field Saldo in avere: 488,00
keys Ctrl+S
quit
