# Whoever goes back at a later question has the card as he had typed it. Another customer's goods are asked about, and more of the same.
today 31/03/2026
steps show
    choose Archivi > Chiudi tutte le finestre
    choose #
begin in counter
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 2
fill-cell 1 Prezzo: 170
keys F9 Return Escape
see Confermato
do show: Vendite > Documenti di vendita
keys Ctrl+N
fill Cliente: C00002
fill Tipo: FT
fill Pagamento: RB306090
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
fill-cell 2 Articolo: TAZ
fill-cell 2 Quantità: 3
keys Ctrl+S
row 1: Ordinata MAC
keys Return
see è diverso
keys Escape
cell 1 Articolo: MAC
cell 1 Prezzo: 190,00
cell 2 Articolo: TAZ
field Pagamento: RB306090
fill Cliente: C00001
keys Ctrl+S
row 1: Ordinata TAZ
keys Escape
fill Cliente: C00002
keys Ctrl+S
row 1: Ordinata MAC
open Altra merce
see Salvato
press Modifica
press Righe
fill-cell 1 Quantità: 2
keys Ctrl+S
row 1: Ordinata MAC
