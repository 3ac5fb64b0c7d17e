# One order's advance and deposit both leave something: that and the open item are too long for the line.
today 31/03/2026
begin in counter
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: FT
fill Cliente: C00002
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 1
fill-cell 1 Prezzo: 300
keys F9 Return Return Escape
choose Archivi > Chiudi tutte le finestre
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
fill-cell 2 Articolo: ZUC
fill-cell 2 Quantità: 1
fill-cell 2 Prezzo: 100
fill-cell 2 IVA: 10
press Spese e acconti
fill Prima fattura di acconto/Numero interno: 1
fill Caparra: 300
keys F9 Return Escape
keys F6
press Evadi
fill Tipo: FT
keys F9 Return Return Escape
see Nell'incasso della caparra scrivi la partita 26
see Da scalare o rimborsare: caparra dell'ordine 1, 190,00 · acconto 1, 134,20
press OK
