# She looks at an invoice to be confirmed while the server is started anew, and a colleague invoices the same customer: hers takes the next number.
today 31/03/2026
steps invoice
    choose Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: FT
    fill Cliente: C00002
    fill-cell 1 Articolo: #
    fill-cell 1 Quantità: 1
    keys F9 Return
    see Fattura 1
begin in counter
open the network
at anna
start --client
press È la stessa
do invoice: TAZ
at server
kill
start again COUNTER
do invoice: MAC
keys Return Escape
see Confermato
at anna
seconds pass 10
keys Return
see Nel frattempo un altro utente ha preso il numero di questo documento
keys Return F9 Return Return Escape
see Confermato
field Numero: 2
