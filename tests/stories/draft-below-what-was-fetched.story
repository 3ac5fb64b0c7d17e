# Five boxes of a draft invoice were fetched. Whoever lowers it to three hears that two would be given away.
today 31/03/2026
steps sell
    choose Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: #
    fill Cliente: C00002
    fill-cell 1 Articolo: TAZ
    fill-cell 1 Quantità: 5
    keys Ctrl+S
begin in counter
do sell: FT
see Salvato
choose Archivi > Chiudi tutte le finestre
do sell: DT
row 1: Di una bozza di fattura
keys Return
see Salvato
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
open FT
press Modifica
fill-cell 1 Quantità: 3
keys Ctrl+S
see Il cliente ha già ritirato più di quanto resta in questa fattura: TAZ.
keys Escape
fill-cell 1 Quantità: 5
keys Ctrl+S
see Salvato
