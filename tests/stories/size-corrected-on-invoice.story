# What the order has agreed comes with the size that is typed over another one, in the unit that the row had, and with what was paid before.
today 31/03/2026
begin in stockroom
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 4
fill-cell 2 Articolo: TAZ
fill-cell 2 U.m.: CF
fill-cell 2 Quantità: 5
fill-cell 2 Prezzo: 240
press Spese e acconti
fill Caparra: 100
keys F9 Return Escape
see Confermato
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: FT
fill Cliente: C00002
fill Da ordine n.: 1
to-cell 2 Articolo
keys Ctrl+E
fill-cell 1 Articolo: TAZ
cell 1 U.m.: PZ
cell 1 Quantità: 4
cell 1 Prezzo: 20,00
fill-cell 1 Articolo: MAC
cell 1 Quantità: 4
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 24
field Merce: 480,00
press Spese e acconti
field Caparra: 100,00
keys Ctrl+S
see Salvato

# Three boxes that are typed ahead are boxes, though the order had pieces of that size.
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Articoli
open MAC
press Modifica
fill Seconda unità: CF
fill Che contiene: 12
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 U.m.: CF
fill-cell 1 Quantità: 2
fill-cell 2 Articolo: TAZ
fill-cell 2 Quantità: 60
fill-cell 2 Prezzo: 20
keys F9 Return Escape
see Confermato
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: DT
fill Cliente: C00002
fill Da ordine n.: 2
to-cell 2 Articolo
keys Ctrl+E
to-cell 1 Articolo
type TAZ
keys Return 3 Return
cell 1 U.m.: CF
cell 1 Quantità: 3
cell 1 Prezzo: 240,00
field Merce: 720,00
