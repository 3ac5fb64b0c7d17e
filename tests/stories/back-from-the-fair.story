# What comes back from a fair is asked about once, and the answer names all that it brings back.
today 31/03/2026
steps both
    fill-cell 1 Articolo: MAC
    fill-cell 1 Quantità: 2
    fill-cell 2 Articolo: TAZ
    fill-cell 2 Quantità: 10
begin in counter
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: DT
fill Cliente: C00002
fill Causale: VIS
do both
keys F9 Return Return Escape
see Confermato
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Movimenti di magazzino
keys Ctrl+N
fill Causale: RESC
fill Cliente/fornitore: C00002
do both
keys Ctrl+S
row 1: Nostra, che torna MAC, TAZ, nel deposito 05
keys Return
see Torna dal deposito 05 al 01
keys Escape
press Abbandona
keys Ctrl+N
pick Tipo: Tra depositi
fill Causale: VIS
fill Cliente/fornitore: C00002
do both
keys Ctrl+S
row 1: Nostra, che torna MAC, TAZ, dal deposito 05 al 01
