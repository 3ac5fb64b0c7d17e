# Last month's fee is invoiced again to a customer who is exempt by now.
today 31/03/2026
begin in emilia
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: FT
fill Cliente: C00002
to-cell 1 Articolo
keys #
keys Return
type Canone mensile
hurry Return 1 Return 3 0 0 Return
cell 1 IVA: 22
keys F9 Return Return Escape
choose Archivi > Chiudi tutte le finestre
choose Archivi > Clienti e fornitori
open Gabbiano
press Modifica
press Condizioni
fill Aliquota IVA: N3.5
keys Ctrl+S
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
open Gabbiano
keys Ctrl+D
cell 1 IVA: 22
keys Ctrl+S
see IVA
keys Return
cell 1 IVA: N3.5
field Totale: 300,00
keys Ctrl+S
see Salvato
