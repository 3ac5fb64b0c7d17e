# A year's depreciation is typed a second time. Norvo asks, and the van keeps its value.
today 31/12/2026
begin in emilia
choose Contabilità > Cespiti
keys Ctrl+N
fill Descrizione: Furgone
fill Acquistato il: 10/03/2026
fill Categoria: AM
fill Valore del bene: 12000
fill-cell 1 Data: 31/12/2026
fill-cell 1 Movimento: Ammortamento
fill-cell 1 Ordinario %: 10
keys Ctrl+S
see Salvato
close
open Furgone
press Modifica
fill-cell 2 Data: 31/12/2026
fill-cell 2 Movimento: Ammortamento
fill-cell 2 Ordinario %: 10
keys Ctrl+S
see c'è già, con la stessa aliquota
keys Escape
to-cell 2 Data
keys Ctrl+E Ctrl+S
see Salvato
field Residuo: 10.800,00
