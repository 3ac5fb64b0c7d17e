# Goods come back: the credit note has its own numbers, loads them again and keeps the day that it is dated.
today 31/03/2026
begin in counter
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Cliente: C00002
fill Tipo: NC
fill Data: 17/03/2026
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
fill-cell 1 Sconto: 10+5
to-cell 1 Articolo
cell 1 Dopo: 7
field Totale: 198,19
press Destinazione e trasporto
field Inizio trasporto: 17/03/2026
picture document-transport
keys F9 Return
see Nota di credito 1/NC a Hotel Gabbiano: confermi?
keys Return
printed Totale | 198,19 €
keys Escape
see Confermato
press Righe
cell 1 Giacenza: 7
keys Escape
press Elimina
see la partita e gli effetti restano
press Annulla
row 1: Hotel Gabbiano
press Elimina
press Elimina
see Nessun
quit
