# Who has bought the grinder that he tried orders the same once more. The copied invoice takes it from the shelf, for he has no other at home.
today 20/03/2026
begin in counter
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: DT
fill Cliente: C00002
fill Causale: VIS
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
keys F9 Return Return Escape
see Confermato
keys Ctrl+N
fill Tipo: FT
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
keys Ctrl+S
keys Return
see Salvato
keys F9 Return Return Escape
see Confermato
keys Ctrl+D
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Articoli
open MAC
press Depositi
cell 1 Quantità: 4
cell 5 Quantità:
