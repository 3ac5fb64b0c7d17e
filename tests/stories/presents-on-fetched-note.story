# Ten cups left at 5 with a note, and two more as a present. The invoice that pays them with others that stay here charges nothing for the two.
today 31/03/2026
steps new
    keys Ctrl+N
    fill Tipo: #
    fill Cliente: C00002
    fill-cell 1 Articolo: TAZ
begin in counter
choose Vendite > Documenti di vendita
do new: DT
fill-cell 1 Quantità: 10
fill-cell 1 Prezzo: 5
fill-cell 2 Articolo: TAZ
fill-cell 2 Quantità: 2
fill-cell 2 Prezzo: 0
keys F9 Return Return Escape
see Da fatturare
do new: FT
fill Causale: RIT
fill-cell 1 Quantità: 30
keys Ctrl+S
open già ritirata
see Manca il prezzo
press Continua
see Salvato
field Totale: 555,10
