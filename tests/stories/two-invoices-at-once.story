# She confirms an invoice at the moment when a colleague's is stored: hers takes the next number, and nobody is asked whether his came from another program.
today 31/03/2026
steps invoice
    choose Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: FT
    fill Cliente: C00002
    fill-cell 1 Articolo: #
    fill-cell 1 Quantità: 1
    keys Ctrl+S
    see Salvato
begin in counter
open the network
at anna
start --client
press È la stessa
do invoice: MAC
at server
do invoice: TAZ
keys F9 Return
see Fattura 1
at anna
while F9: at server
keys Return Escape
see Confermato
at anna
see Stampa · Fattura 2
