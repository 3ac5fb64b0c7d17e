# What was prepared for tomorrow stands on the shelf, and the count sheet says that it isn't to be counted. A cup that comes back
# with a credit note is.
today 31/03/2026
begin in counter
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: NC
fill Cliente: C00002
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 1
keys Ctrl+S
see Da confermare
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Inventario fisico
press Stampa
press Avvia
printed Conteggio del 31/03/2026 · Magazzino 01 · Depositi da 01 a 30, senza 03, 04, 05, 06
close
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: DT
fill Cliente: C00002
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 10
keys Ctrl+S
see Da confermare
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Inventario fisico
press Stampa
press Avvia
printed Conteggio del 31/03/2026 · Magazzino 01 · Depositi da 01 a 30, senza 03, 04, 05, 06 · Senza la merce dei documenti da confermare
printed TAZ | Tazzine | 61,00
picture inventory-sheet-beside-prepared
