# The goods of an order leave from the 10th on, but it is only typed on the 31st. Its transport is asked about again with the second part.
today 31/03/2026
steps deliver on
    keys Ctrl+N
    fill Tipo: DT
    fill Data: #
    fill Cliente: C00002
    fill Da ordine n.: 1
begin in counter
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 4
press Spese e acconti
fill Trasporto: 15
keys F9 Return Escape
see Confermato
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
do deliver on: 10/03/2026
fill-cell 1 Quantità: 1
keys F9 Return Return Escape
see Da fatturare
do deliver on: 20/03/2026
keys Ctrl+S
see Documento di trasporto 1 del 10/03/2026 (trasporto 15,00). Vuoi addebitarle di nuovo?
