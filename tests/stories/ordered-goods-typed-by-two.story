# Two colleagues type the same ordered goods, and both are asked which they are. Who answers second is told that the order has them already.
today 31/03/2026
steps show
    choose Archivi > Chiudi tutte le finestre
    choose #
steps type
    keys Ctrl+N
    fill Cliente: C00002
    fill Tipo: DT
    fill-cell 1 Articolo: MAC
    fill-cell 1 Quantità: 2
    keys Ctrl+S
    row 1: Ordinata
begin in counter
open the network
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 2
keys F9 Return Escape
see Confermato
do show: Vendite > Documenti di vendita
do type
at anna
start --client
press È la stessa
choose Vendite > Documenti di vendita
do type
at server
keys Return
see Salvato
at anna
keys Return
see un altro utente ha evaso o corretto l'ordine
picture s2-two
keys Return
not see Salvato
cell 1 Quantità: 2
