# Dollars have no rate but the one agreed in an order, and its invoice begins with the customer.
today 31/03/2026
begin in counter
choose Archivi > Clienti e fornitori
open Hotel Gabbiano
press Modifica
press Condizioni
fill Valuta: US
keys Ctrl+S
choose Archivi > Chiudi tutte le finestre
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 2
fill-cell 1 Prezzo: 200
press Cliente
fill Cambio: 1,25
press Righe
cell 1 Prezzo: 200,00
keys F9 Return Escape
see Confermato
close
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: FT
fill Cliente: C00002
fill Da ordine n.: 1
cell 1 Prezzo: 200,00
press Cliente
field Cambio: 1,250000
