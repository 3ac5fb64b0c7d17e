# What an asset is raised by is typed after its kind: Return stopped at the percentage, and 500 euro became 500 % of its value.
today 31/12/2026
begin in emilia
choose Contabilità > Cespiti
press Nuovo
fill Descrizione: Furgone
fill Categoria: AM
fill Acquistato il: 06/03/2026
fill Valore del bene: 12000
to-cell 1 Data
type 10/04/2026
keys Return
type Inc
keys Return
type 500
keys Return
cell 1 Importo: 500,00
field Valore aggiornato: 12.500,00
to-cell 2 Data
type 31/12/2026
keys Return
type Amm
keys Return
caret 2 Ordinario %
type 20
keys Return
cell 2 Importo: 2500,00
