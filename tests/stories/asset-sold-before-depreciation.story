# Part of a press is sold in January, before last year's depreciation is typed: that is a part of the whole press, and stands before the sale.
today 08/01/2027
begin in emilia
choose Manutenzione > Apri un nuovo esercizio…
press Procedi
press Avvia
keys Return
choose Contabilità > Cespiti
keys Ctrl+N
fill Descrizione: Pressa
fill Acquistato il: 10/03/2026
fill Categoria: IM
fill Valore del bene: 40000
fill-cell 1 Data: 07/01/2027
fill-cell 1 Movimento: Vendita
fill-cell 1 Importo: 10000
keys Ctrl+S
close
open Pressa
press Modifica
fill-cell 2 Data: 08/01/2027
fill-cell 2 Movimento: Ammortamento
fill-cell 2 Ordinario %: 7,5
cell 2 Importo: 2.250,00
fill-cell 2 Data: 31/12/2026
cell 2 Importo: 3.000,00
field Residuo: 27.000,00
keys Ctrl+S
see Salvato
cell 1 Importo: 3.000,00
cell 2 Movimento: Vendita
field Residuo: 27.000,00
