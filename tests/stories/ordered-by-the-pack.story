# A hotel has ordered 20 packs of six towels for January. In the meantime single ones come back and go out. Only the person knows whether 12 are packs of the order
today 05/10/2026
steps note
    choose Archivi > Chiudi tutte le finestre
    choose Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: DT
    fill Cliente: C00002
begin in counter
choose Magazzino > Articoli
keys Ctrl+N
fill Codice: ASC
fill Descrizione: Asciugamano
fill Unità di misura: PZ
fill Seconda unità: CF
fill Che contiene: 6
fill Prezzo: 8
keys Ctrl+S
see Salvat
choose Archivi > Chiudi tutte le finestre
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: ASC
fill-cell 1 Quantità: 20
fill-cell 1 U.m.: CF
fill-cell 1 Prezzo: 45
fill-cell 1 Consegna: 15/01/2027
keys F9 Return Escape
see Confermato

# Six come back
do note
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 20
fill-cell 2 Articolo: ASC
fill-cell 2 Quantità: -6
keys Ctrl+S
see Salvat
cell 2 Importo: -48,00

# Twelve are sold in between
do note
fill-cell 1 Articolo: ASC
fill-cell 1 Quantità: 12
keys Ctrl+S
row 1: Ordinata: 12 CF Ordine 1, per il 15/01/2027: 20 CF (120 PZ) ASC
row 2: Ordinata: 12 PZ Ordine 1, per il 15/01/2027: 20 CF (120 PZ) ASC
row 3: Altra merce, dal magazzino
keys End Return
see Salvat
cell 1 Importo: 96,00

# Twelve of the order's, at a price that was typed for a pack
do note
fill-cell 1 Articolo: ASC
fill-cell 1 Quantità: 12
fill-cell 1 Prezzo: 44
keys Ctrl+S
row 1: Ordinata: 12 CF
keys Return
see Salvat
cell 1 U.m.: CF
cell 1 Importo: 528,00
keys F9 Return Return Escape
see Da fatturare

# More than the order awaits in packs are single ones
do note
fill-cell 1 Articolo: ASC
fill-cell 1 Quantità: 18
keys Ctrl+S
row 1: Ordinata, da consegnare Ordine 1, per il 15/01/2027: 8 CF (48 PZ) ASC
keys Return
see Salvat
cell 1 U.m.: PZ
cell 1 Importo: 135,00

# So it is with a supplier's packs
choose Archivi > Chiudi tutte le finestre
choose Ordini > Ordini a fornitori
keys Ctrl+N
fill Fornitore: F00004
fill-cell 1 Articolo: ASC
fill-cell 1 Quantità: 5
fill-cell 1 U.m.: CF
fill-cell 1 Prezzo: 24
keys F9 Return Escape
see Confermato
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Movimenti di magazzino
keys Ctrl+N
fill Causale: ACQ
fill Cliente/fornitore: F00004
fill-cell 1 Articolo: ASC
fill-cell 1 Quantità: 5
keys Ctrl+S
row 1: Ordinata: 5 CF Ordine 1 del 05/10/2026: 5 CF (30 PZ) ASC
row 2: Ordinata: 5 PZ
keys Return
see Salvat
keys Escape
open Padano
cell 1 U.m.: CF
cell 1 Valore unitario: 24,00

# Of 20 packs 18 have come, and three single towels: three packs more would be too many
choose Archivi > Chiudi tutte le finestre
choose Ordini > Ordini a fornitori
keys Ctrl+N
fill Fornitore: F00005
fill-cell 1 Articolo: ASC
fill-cell 1 Quantità: 20
fill-cell 1 U.m.: CF
fill-cell 1 Prezzo: 24
keys F9 Return Escape
see Confermato
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Movimenti di magazzino
keys Ctrl+N
fill Causale: ACQ
fill Cliente/fornitore: F00005
fill-cell 1 Articolo: ASC
fill-cell 1 U.m.: CF
fill-cell 1 Quantità: 18
fill-cell 2 Articolo: ASC
fill-cell 2 Quantità: 3
keys Ctrl+S
row 1: Ordinata: 3 PZ
row 2: Ordinata: 3 CF
keys Escape

# All 20 packs have come, with three single ones
fill-cell 1 U.m.: PZ
fill-cell 1 Quantità: 3
fill-cell 2 Quantità: 20
keys Ctrl+S
row 1: Ordinata: 20 CF
