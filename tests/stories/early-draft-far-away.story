# Whoever corrects or deletes an early draft doesn't wait for the server at each later document of its customer.
today 31/03/2026
steps deliver
    keys Ctrl+N
    fill Tipo: DT
    fill Cliente: C00002
    fill-cell 1 Articolo: TAZ
    fill-cell 1 Quantità: #
    keys Ctrl+S
    keys Return
    see Da confermare
begin in counter
choose Vendite > Documenti di vendita
do deliver: 1
do deliver: 2
do deliver: 3
do deliver: 4
do deliver: 5
do deliver: 6
do deliver: 7
do deliver: 8
do deliver: 9
do deliver: 10
do deliver: 11
do deliver: 12
choose Archivi > Chiudi tutte le finestre
open the network
at anna
start --client
press È la stessa
choose Vendite > Documenti di vendita
keys Home
keys Return
press Modifica
fill-cell 2 Articolo: MAC
fill-cell 2 Quantità: 1
round trips 9: keys Ctrl+S
see Salvato
keys Escape
keys Home
press Elimina
round trips 5: press Elimina
