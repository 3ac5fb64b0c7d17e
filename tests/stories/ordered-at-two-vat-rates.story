# Equal rows of an order are printed as one, but not those that bear another VAT: the sheet states it beside each.
today 12/03/2026
begin in counter
choose Manutenzione > Impostazioni dell'azienda
press Ordini
pick Stampa insieme le righe uguali: Sì
keys Ctrl+S
keys Escape
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00001
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 2
fill-cell 2 Articolo: TAZ
fill-cell 2 Quantità: 5
fill-cell 3 Articolo: TAZ
fill-cell 3 Quantità: 10
fill-cell 3 IVA: 10
keys F9 Return
printed TAZ | Tazzine | CF | 7 | 22,50 | 157,50 | 22
printed TAZ | Tazzine | CF | 10 | 22,50 | 225,00 | 10
