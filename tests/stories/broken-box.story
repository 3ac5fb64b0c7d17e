# Of two cartons of twelve sixteen cups are delivered: who packs the rest reads eight cups, and no 0,666667 cartons. The price stays that of a carton.
today 31/03/2026
steps deliver
    keys Ctrl+N
    fill Data: 10/03/2026
    fill Cliente: C00002
    fill Tipo: DT
    fill Da ordine n.: 1
begin in counter
choose Magazzino > Articoli
open TAZ
press Modifica
fill Seconda unità: CT
fill Che contiene: 12
keys Ctrl+S
choose Archivi > Chiudi tutte le finestre
choose Ordini > Ordini clienti
keys Ctrl+N
fill Data: 09/03/2026
fill Cliente: C00002
fill-cell 1 Articolo: TAZ
fill-cell 1 U.m.: CT
fill-cell 1 Quantità: 2
keys F9 Return Escape
see Confermato
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
do deliver
fill-cell 1 U.m.: CF
fill-cell 1 Quantità: 16
keys F9 Return Return Escape
do deliver
cell 1 Quantità: 0,67
see Tazzine · 8 CF
picture broken-box
keys F9 Return Return
printed TAZ | Tazzine | CF | 8
picture of page broken-box-note
keys Escape
field Merce: 180,00
