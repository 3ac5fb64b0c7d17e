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

# Software has no fund: its entry in the journal names the asset's own account. The question comes there, too.
choose Archivi > Chiudi tutte le finestre
choose Contabilità > Cespiti
keys Ctrl+N
fill Descrizione: Gestionale
fill Acquistato il: 10/03/2026
fill Categoria: SW
fill Valore del bene: 900
fill-cell 1 Data: 31/12/2026
fill-cell 1 Movimento: Ammortamento
fill-cell 1 Ordinario %: 33,33
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre
choose Contabilità > Prima nota
keys Ctrl+N Ctrl+1
fill Causale: AMM
fill-cell 1 Conto dare: 34.01.001
fill-cell 1 Conto avere: 01.01.002
fill-cell 1 Dare: 299,97
keys Ctrl+S
see usa un conto di cespiti
keys Return
see Movimenti di cespiti
fill-cell 1 Cespite: 1260002
fill-cell 1 Movimento: Ammortamento
keys Ctrl+S
see c'è già, con la stessa aliquota
keys Escape
press Annulla
press Abbandona
see Salvato
choose Archivi > Chiudi tutte le finestre
choose Contabilità > Cespiti
open Gestionale
field Residuo: 600,03
