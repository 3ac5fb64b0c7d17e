# Goods of an order that names no deposit come and go where its reason has them: one such order stopped all that were to be delivered after it.
today 31/03/2026
begin in counter
choose Ordini > Ordini a fornitori
keys Ctrl+N
fill Fornitore: F00004
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 10
fill-cell 1 Prezzo: 90
press Trasporto e arrivo
fill Al deposito:
keys F9 Return Escape
see Confermato
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Movimenti di magazzino
keys Ctrl+N
fill Da ordine n.: 1
field Deposito: 01
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre

choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 2
press Evasione
fill Dal deposito:
keys F9 Return Escape
see Confermato
choose Archivi > Chiudi tutte le finestre
choose Ordini > Evasione degli ordini
pick Genera documenti o movimenti: Sì
press Evadi
press Avvia
see Documenti creati: 1
