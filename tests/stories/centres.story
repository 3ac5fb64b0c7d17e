# A purchase is divided among the centres, by a template and then by hand; its movement follows, and is printed.
today 31/03/2026
begin in centred
choose Contabilità > Prima nota
keys Ctrl+N Ctrl+2
type 25/03/2026
keys Return
type FA
keys Return
type F00004
keys Return
type 214
keys Return Return
type-rows 1: 30.01.001 | 1000 | 22
cell 1 CdC: *
to-cell 1 Imponibile
picture centres-entry
keys Ctrl+K
cell 3 Valore: 333,40
picture centres-window

# What is given up changes nothing.
fill Modello: RICAVI
cell 1 Valore: 600,00
press Annulla
press Abbandona
keys Ctrl+K
cell 3 Valore: 333,40

# A rest that goes to nobody keeps the entry from being saved.
type SE
press Azzera
type BAR
keys Return Return
type 250
keys Return
caret 2 Centro
cell 1 %: 25,00
field Resta: 750,00
keys Ctrl+S
cell 1 CdC: .
keys Ctrl+S
see non è ancora ripartito tutto
keys Ctrl+K
fill-cell 2 Centro: SEDE
fill-cell 2 %: 75
cell 2 Valore: 750,00
keys Ctrl+S

# Another account may keep the shares, and another amount keeps their percentages.
fill-cell 1 Conto: 30.01.002
press Mantieni
fill-cell 1 Imponibile: 2000
cell 1 CdC: *
keys Ctrl+S
see Salvato: Registrazione 1

# A general entry has two sides.
keys Ctrl+1
fill Causale: GIRO
fill-cell 1 Conto dare: 31.02.005
fill-cell 1 Conto avere: 40.01.001
fill-cell 1 Dare: 100
cell 1 CdC: **
to-cell 1 Avere
picture centres-general
keys Ctrl+K
field Conto: 40.01.001
keys Ctrl+S Ctrl+S
see Salvato: Registrazione 2

choose Contabilità > Movimenti dei centri di costo
open 214
see Da prima nota
cell 2 Conto: 30.01.002
cell 2 Importo: -1.500,00
picture centres-movement
keys Ctrl+Up
field Documento n.: 214

# The stored entry has its shares again; F4 finds a template.
press Modifica
to-cell 1 Imponibile
keys Ctrl+K
cell 2 %: 75,00
keys Shift+Tab Shift+Tab F4
type RIC
keys Return
open Ricavi comuni
keys Tab
cell 1 Valore: 1.200,00
keys Escape
press Abbandona
press Annulla

choose Contabilità > Aggregazioni di centri di costo
open PIENO
cell 1 Descrizione: Le vendite
picture centres-aggregation
press Modifica
fill-cell 3 Centro: alberghi
cell 3 Centro: HOTEL
fill-cell 3 Centro: Futuro
cell 3 Centro: FUTURO
keys Escape
press Abbandona

choose Contabilità > Bilancio dei centri di costo
pick Bilancio: Un'aggregazione per conto
type PI
keys F4 Return
field Aggregazione: PIENO
picture centres-balance-panel
press Stampa
press Avvia
printed Totale generale | 1.300,00 | 100,00 | -1.200,00
picture of page centres-balance

choose Contabilità > Partitari dei centri di costo
press Stampa
press Avvia
printed Totale BAR | 500,00 | 60,00 | -440,00
picture of page centres-cards

choose Contabilità > Elenco dei movimenti dei centri
press Stampa
press Avvia
printed Totale generale | -2.000,00
picture of page centres-movements

choose Contabilità > Elenco di modelli e aggregazioni
pick Elenca: Aggregazioni
press Stampa
press Avvia
printed SEDE | Uffici | 50,00
picture of page centres-aggregations
