# A price is corrected on an order whose goods have left: the documents that keep the former one are named.
today 31/03/2026
begin in counter
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 9
keys F9 Return Escape
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
steps note
    keys Ctrl+N
    fill Tipo: DT
    fill Cliente: C00002
    fill Da ordine n.: 1
    fill-cell 1 Quantità: 1
    keys F9 Return Return Escape
do note
do note
do note
keys Ctrl+N
fill Tipo: FT
fill Cliente: C00002
fill Da ordine n.: 1
fill-cell 1 Quantità: 1
keys Ctrl+S Escape
choose Archivi > Chiudi tutte le finestre
choose Ordini > Ordini clienti
open Gabbiano
press Modifica
fill-cell 1 Prezzo: 180
keys Ctrl+S
see Il prezzo di prima resta in: DT 1, DT 2, DT 3, FT da confermare del 31/03/2026
picture former-prices
# So are those with the tender's code that the order had before.
press Modifica
press Riferimenti
fill Tracciabilità: CIG:Z1A2B3C4D6
keys Ctrl+S
see I dati di prima restano in:
see DT 3
press Modifica
press Riferimenti
fill Annotazioni: consegna al mattino
keys Ctrl+S
not see di prima resta
