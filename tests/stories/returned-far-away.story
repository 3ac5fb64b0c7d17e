# What comes back costs what it was sold for. Whoever types it far from the server doesn't wait for each document since.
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
steps first
    keys Ctrl+N
    fill Tipo: DT
    fill Cliente: C00002
    fill-cell 1 Articolo: MAC
    fill-cell 1 Quantità: 1
    keys Ctrl+S
    keys Return
    see Da confermare
begin in counter
choose Vendite > Documenti di vendita
do first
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
keys Ctrl+N
fill Tipo: NC
fill Cliente: C00002
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 1
round trips 6: keys Ctrl+S
see Salvato
keys Ctrl+N
fill Tipo: DT
fill Cliente: C00002
fill-cell 1 Articolo: MAC
round trips 5: fill-cell 1 Quantità: -1
see ultimo prezzo 190,00
round trips 5: keys Ctrl+S
keys Return
see Da confermare
