# Two were sold, and by a slip of the finger 14 would be credited: Norvo knows what is left of the invoice, and asks.
today 31/03/2026
begin in counter
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 2
keys F9 Return Return Escape
see Confermato
keys Ctrl+D
fill Tipo: NC
fill-cell 1 Quantità: 14
keys Ctrl+S
see della fattura restano da accreditare 2 PZ, e qui sono 14 PZ
picture credits-more-than-sold
keys Return
not see Salvato
fill-cell 1 Quantità: 1
keys Ctrl+S
see Salvato

# One credit note may name two invoices, and boxes count as what they hold.
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: FT
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 3
fill-cell 2 Articolo: TAZ
fill-cell 2 Quantità: 24
keys F9 Return Return Escape
see Confermato
keys Ctrl+D
fill Tipo: NC
fill-cell 1 Quantità: 4
fill-cell 2 Quantità: 2
fill-cell 2 U.m.: CF
keys Ctrl+S
see Macinacaffè: della fattura restano da accreditare 3 PZ, e qui sono 4 PZ
keys Return
press Riferimenti
fill Riferimento 2: Fattura 1 del 31/03/2026
press Righe
fill-cell 1 Quantità: 5
keys Ctrl+S
see Macinacaffè: delle fatture restano da accreditare 4 PZ, e qui sono 5 PZ
keys Return
fill-cell 1 Quantità: 4
keys Ctrl+S
see Salvato

# Who exchanged one for another on the invoice gives all of it back without a question, and is asked about a second one.
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: FT
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
fill-cell 2 Articolo: MAC
fill-cell 2 Quantità: -1
fill-cell 3 Articolo: TAZ
fill-cell 3 Quantità: 2
keys F9 Return Return Escape
see Confermato
keys Ctrl+D
fill Tipo: NC
fill-cell 1 Quantità: 2
keys Ctrl+S
see Macinacaffè: della fattura restano da accreditare 0 PZ, e qui sono 1 PZ
keys Return
fill-cell 1 Quantità: 1
keys Ctrl+S
see Salvato

# Below a row that was emptied, too, the caret goes to the one that is asked about.
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: FT
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 2
fill-cell 2 Articolo: TAZ
fill-cell 2 Quantità: 6
keys F9 Return Return Escape
see Confermato
keys Ctrl+D
fill Tipo: NC
fill-cell 2 Quantità: 7
fill-cell 1 Articolo:
keys Ctrl+S
see Tazzine: della fattura restano da accreditare
keys Return
caret 2 Quantità
