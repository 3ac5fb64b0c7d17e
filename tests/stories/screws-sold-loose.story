# Screws are ordered in boxes of 100 at 4,50, and leave and arrive by the piece: each is 0,045, and 300 are 13,50.
today 31/03/2026
begin in counter
choose Magazzino > Articoli
keys Ctrl+N
fill Codice: VITE
fill Descrizione: Vite 3x20
fill Unità di misura: PZ
fill Seconda unità: CF
fill Che contiene: 100
fill IVA: 22
fill Conto vendite: 40.01.001
pick A magazzino: Sì
keys Ctrl+S
choose Archivi > Chiudi tutte le finestre

choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: VITE
fill-cell 1 U.m.: CF
fill-cell 1 Quantità: 10
fill-cell 1 Prezzo: 4,50
keys F9 Return Escape
see Confermato
keys F6
press Evadi
fill Tipo: FT
fill-cell 1 U.m.: PZ
fill-cell 1 Quantità: 300
cell 1 Importo: 13,50
see prezzo 0,045
to-cell 1 Prezzo
keys Tab
cell 1 Importo: 13,50
keys Ctrl+S
see Salvato
# a box again, another day
press Modifica
fill-cell 1 U.m.: CF
fill-cell 1 Quantità: 3
cell 1 Prezzo: 4,50
cell 1 Importo: 13,50
not see prezzo 4
fill-cell 1 U.m.: PZ
fill-cell 1 Quantità: 300
keys F9 Return
printed 300 | 0,045 | 13,50
keys Return
choose Archivi > Chiudi tutte le finestre

choose Ordini > Ordini a fornitori
keys Ctrl+N
fill Fornitore: F00004
fill-cell 1 Articolo: VITE
fill-cell 1 U.m.: CF
fill-cell 1 Quantità: 10
fill-cell 1 Prezzo: 4,50
keys F9 Return Escape
see Confermato
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Movimenti di magazzino
keys Ctrl+N
fill Data: 31/03/2026
fill Da ordine n.: 1
fill-cell 1 U.m.: PZ
fill-cell 1 Quantità: 1000
cell 1 Importo: 45,00
