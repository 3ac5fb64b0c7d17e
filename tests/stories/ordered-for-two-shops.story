# A firm pays for two shops, which have both ordered cups. Those that are typed for the second are of its own order: the first one's stood above it, and Return delivered that.
today 05/10/2026
steps order
    choose Archivi > Chiudi tutte le finestre
    choose Ordini > Ordini clienti
    keys Ctrl+N
    fill Cliente: C00002
    press Consegna e trasporto
    fill Destinazione: #
    press Righe
    fill-cell 1 Articolo: TAZ
steps confirm
    keys F9 Return Escape
    see Confermato
begin in counter
choose Magazzino > Articoli
do order: C00001
fill-cell 1 Quantità: 30
do confirm
do order: C00003
fill-cell 1 Quantità: 15
do confirm
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: DT
fill Cliente: C00002
press Destinazione e trasporto
fill Destinazione: C00003
press Righe
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 5
keys Ctrl+S
row 1: Ordinata 15 TAZ
row 2: Ordinata 30 TAZ
