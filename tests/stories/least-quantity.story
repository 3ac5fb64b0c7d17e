# A least quantity is told beside the row and stops nobody who types on. The save offers to raise what is below it, once.
today 20/03/2026
begin in counter
choose Magazzino > Articoli
open TAZ
press Modifica
press Vendita
fill Vendita minima: 12
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: TAZ
to-cell 1 Quantità
type 5
hurry Return Z
see La quantità minima di Tazzine è 12 CF.
picture least-quantity
type UC
keys Return
type 3
keys Return
cell 1 Quantità: 5
cell 2 Articolo: ZUC
cell 2 Quantità: 3
keys Ctrl+S
see La quantità minima di Tazzine è 12 CF.
keys Return
see Salvato
cell 1 Quantità: 5
press Modifica
fill-cell 1 Quantità: 6
keys Ctrl+S
press Porta al minimo
see Salvato
cell 1 Quantità: 12
cell 1 Importo: 270,00
cell 2 Quantità: 3

# What comes back may be a single one.
keys Escape Ctrl+N
fill Tipo: NC
fill Cliente: C00002
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 1
keys Ctrl+S
see Salvato
