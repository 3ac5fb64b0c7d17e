# Who confirms a credit note far from the server doesn't wait for each of the customer's invoices at the bank.
today 10/03/2026
steps sell
    keys Ctrl+N
    fill Tipo: FT
    fill Cliente: C00001
    fill Pagamento: RB30FM
    fill-cell 1 Articolo: MAC
    fill-cell 1 Quantità: 1
    keys F9 Return Return Escape
    see Confermato
begin in counter
choose Vendite > Documenti di vendita
do sell
do sell
do sell
do sell
choose Archivi > Chiudi tutte le finestre
choose Vendite > Effetti e file RiBa
pick Stampa: File RiBa
file ~/riba.txt
press Stampa
press Avvia
press Segna
choose Archivi > Chiudi tutte le finestre
open the network
at anna
start --client
press È la stessa
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: NC
fill Cliente: C00001
fill Pagamento: RB30FM
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
keys Ctrl+S
keys F9
round trips 5: keys Return
see restano a suo credito
