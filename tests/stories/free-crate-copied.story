# One crate in ten is free. It is so for the bar next door, too, by a copy of the invoice, the order or the quote.
today 10/11/2026
begin in counter
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: FT
fill Cliente: C00002
fill-cell 1 Articolo: ZUC
fill-cell 1 Quantità: 10
fill-cell 2 Articolo: ZUC
fill-cell 2 Quantità: 1
fill-cell 2 Sconto: 100
field Totale: 286,00
keys F9 Return Return Escape
see Confermato
keys Ctrl+D
fill Cliente: C00001
cell 2 Sconto: 100
field Totale: 286,00
keys Escape
press Abbandona
choose Archivi > Chiudi tutte le finestre
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: ZUC
fill-cell 1 Quantità: 10
fill-cell 2 Articolo: ZUC
fill-cell 2 Quantità: 1
fill-cell 2 Sconto: 100
keys Ctrl+S
see Salvato
keys Ctrl+D
fill Cliente: C00001
cell 2 Sconto: 100
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre
choose Vendite > Preventivi
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: ZUC
fill-cell 1 Quantità: 10
fill-cell 2 Articolo: ZUC
fill-cell 2 Quantità: 1
fill-cell 2 Sconto: 100
keys Ctrl+S
see Salvato
keys Ctrl+D
fill Cliente: C00001
cell 2 Sconto: 100
keys Ctrl+S
see Salvato
