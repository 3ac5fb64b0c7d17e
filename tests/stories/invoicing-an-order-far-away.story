# Whoever invoices an order doesn't wait for the server to read each delivery note that the customer has open.
today 12/03/2026
steps deliver
    keys Ctrl+N
    fill Tipo: DT
    fill Cliente: C00002
    fill-cell 1 Articolo: MAC
    fill-cell 1 Quantità: #
    keys F9 Return Return Escape
    see Da fatturare
begin in counter
choose Vendite > Documenti di vendita
do deliver: 1
do deliver: 1
do deliver: 1
choose Archivi > Chiudi tutte le finestre
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 2
press Conferma
keys Return Return Escape
choose Archivi > Chiudi tutte le finestre
open the network
at anna
start --client
press È la stessa
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: FT
fill Cliente: C00002
fill Da ordine n.: 1
cell 1 Articolo: TAZ
round trips 7: keys Ctrl+S
see Salvato
