# Goods left with an invoice, and a delivery note went with the driver. Who copies that note as the credit note has them in stock again.
today 31/03/2026
begin in counter
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: FT
fill Cliente: C00002
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 2
keys F9 Return Return Escape
see Confermato
keys Ctrl+D
fill Tipo: DT
keys Ctrl+S
row 1: Della fattura 1
keys Return
see Salvato
field Causale:
keys F9 Return Return Escape
see Confermato
keys Ctrl+D
fill Tipo: NC
not see non ha scaricato merce
field Causale: RESC
keys F9 Return Return Escape
see Confermato
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Articoli
row 4: TAZ 70
