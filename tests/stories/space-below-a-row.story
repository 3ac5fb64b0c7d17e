# An empty line below an article keeps it apart from the next one, also after its texts were looked at or corrected.
today 12/03/2026
steps correct
    to-cell 1 Articolo
    keys F7
begin in counter
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 2
to-cell 2 Articolo
type #
keys Return Return
fill-cell 3 Articolo: MAC
fill-cell 3 Quantità: 1
do correct
press OK
cell 3 Articolo: MAC
do correct
type Con il piattino
press OK
cell 3 Descrizione: Con il piattino
cell 4 Articolo: MAC
