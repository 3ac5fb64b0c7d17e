# What an order has agreed comes into a document that begins with the customer; only what was typed is asked about.
today 12/03/2026
begin in counter
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 2
fill Sconto: 10
fill Pagamento: BB60FM
field Totale: 417,24
keys F9 Return Escape
see Confermato
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
press Consegna e trasporto
fill Indirizzo: Via del Cantiere 9
keys F9 Return Escape
see Confermato
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Cliente: C00002
fill Da ordine n.: 1
keys Return
cell 1 Articolo: MAC
field Pagamento: BB60FM
field Totale: 417,24

# It was the wrong order: the right one has its own terms.
to-cell 1 Articolo
keys Ctrl+E
fill Da ordine n.: 2
field Pagamento: BB
field Totale: 231,80
press Destinazione e trasporto
field Indirizzo: Via del Cantiere 9
keys Escape
press Abbandona

keys Ctrl+N
fill Cliente: C00002
fill Sconto: 5
fill Da ordine n.: 1
see L'ordine è diverso dal documento in: Sconto. Vale quello che dice il documento.
press Continua
field Pagamento: BB60FM
field Sconto: 5
field Totale: 440,42

# The goods of this one are in the shop: they leave from there, unasked.
keys Escape
press Abbandona
choose Archivi > Chiudi tutte le finestre
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00002
press Evasione
fill Dal deposito: 02
press Righe
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
keys F9 Return Escape
see Confermato
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Cliente: C00002
fill Da ordine n.: 3
cell 1 Articolo: MAC
press Riferimenti
field Dal deposito: 02
press Righe
to-cell 1 Articolo
keys Ctrl+E
fill Da ordine n.: 1
cell 1 Articolo: MAC
press Riferimenti
field Dal deposito: 01
fill Dal deposito: 03
press Righe
to-cell 1 Articolo
keys Ctrl+E
fill Da ordine n.: 3
see L'ordine è diverso dal documento in: Dal deposito.
keys Escape Escape
press Abbandona

# Two orders for two places are two documents, also where haste presses Return.
keys Ctrl+N
fill Cliente: C00002
fill Da ordine n.: 2
fill Da ordine n.: 3
see L'ordine è diverso dal documento in: Destinazione
keys Return
cell 1 Articolo: MAC
cell 2 Articolo: 
press Destinazione e trasporto
field Indirizzo: Via del Cantiere 9
