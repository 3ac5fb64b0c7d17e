# A cup is missing in the morning, five are sold in the afternoon, and the counts stay open over night. Saved on the next day, they still find one cup missing.
today 31/03/2026
begin in counter
open the network
at anna
start --client
press È la stessa
choose Magazzino > Inventario fisico
press Conteggi
fill-cell 2 Contato: 69
at server
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: DT
fill Cliente: C00002
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 5
keys F9 Return Return Escape
seconds pass 86400
at anna
seconds pass 86400
keys Ctrl+S
pick Stampa: Differenze
pick Registra le rettifiche: Sì
press Stampa
press Avvia
printed TAZ | 65,00 | 64,00 | -1,00
