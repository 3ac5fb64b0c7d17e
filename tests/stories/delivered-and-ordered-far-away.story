# Whoever invoices goods of which a customer has many open delivery notes and orders doesn't wait for the server at each note and each article.
today 12/03/2026
steps type goods
    fill Cliente: C00002
    fill-cell 1 Articolo: MAC
    fill-cell 1 Quantità: 1
    fill-cell 2 Articolo: TAZ
    fill-cell 2 Quantità: 1
    fill-cell 3 Articolo: POSA
    fill-cell 3 Quantità: 1
steps deliver
    keys Ctrl+N
    fill Tipo: DT
    do type goods
    keys F9 Return Return Escape
    see Da fatturare
begin in counter
choose Vendite > Documenti di vendita
do deliver
do deliver
do deliver
do deliver
do deliver
choose Archivi > Chiudi tutte le finestre
choose Ordini > Ordini clienti
keys Ctrl+N
do type goods
keys F9 Return Escape
see Confermato
choose Archivi > Chiudi tutte le finestre
open the network
at anna
start --client
press È la stessa
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: FT
do type goods
round trips 4: keys Ctrl+S
rows 3
row 1: Di DdT da fatturare
row 2: Ordinata
