# A description that is longer than its line goes on in the text below it: F7 opens that at once.
today 12/03/2026
begin in counter
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 10
to-cell 1 Descrizione
type Tazzine di porcellana bianca con piattino decorato
see Il campo è pieno
keys F7
see Ogni riga si stampa dove ha il segno
