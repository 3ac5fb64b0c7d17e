# An invoice earns on all its goods, also on those that an advance has paid.
today 31/03/2026
begin in counter
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 5
keys F9 Return Escape
see Confermato
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: FT
fill Cliente: C00002
fill-cell 1 Articolo: #
fill-cell 1 Descrizione: Acconto
fill-cell 1 Quantità: 1
fill-cell 1 Prezzo: 600
keys F9
press Sì
keys Return Return Escape
see Confermato
choose Archivi > Chiudi tutte le finestre
choose Ordini > Ordini clienti
open Gabbiano
keys F6
press Evadi
fill Tipo: FT
field Merce: 350,00
to-cell 1 Quantità
keys F8
field Costo di tutte: 400,00
field Margine % di tutte: 57,89
