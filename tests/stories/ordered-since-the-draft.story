# A draft has goods from before they were ordered. Who adds some on a row of their own is asked whether those are the ordered ones: they left at another price, and the order sent them again.
today 31/03/2026
steps show
    choose Archivi > Chiudi tutte le finestre
    choose #
begin in counter
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Cliente: C00002
fill Tipo: DT
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 10
keys Ctrl+S
see Salvato
do show: Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 8
fill-cell 1 Prezzo: 9
keys F9 Return Escape
see Confermato
do show: Vendite > Documenti di vendita
open Hotel Gabbiano
press Modifica
fill-cell 1 Quantità: 12
keys Ctrl+S
see Salvato
press Modifica
fill-cell 2 Articolo: TAZ
fill-cell 2 Quantità: 8
keys Ctrl+S
row 1: Ordinata Ordine 1
keys Return
see Salvato
cell 2 Prezzo: 9,00
