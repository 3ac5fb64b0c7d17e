# Two desks deliver the same three packs of an order. Both type a 3; who says that they are packs is told of the other's note
today 05/10/2026
steps type
    choose Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: DT
    fill Cliente: C00002
    fill-cell 1 Articolo: ASC
    fill-cell 1 Quantità: 3
    keys Ctrl+S
    row 1: Ordinata: 3 CF
    keys Return
begin in counter
open the network
choose Magazzino > Articoli
keys Ctrl+N
fill Codice: ASC
fill Descrizione: Asciugamano
fill Unità di misura: PZ
fill Seconda unità: CF
fill Che contiene: 6
fill Prezzo: 8
keys Ctrl+S
see Salvat
choose Archivi > Chiudi tutte le finestre
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: ASC
fill-cell 1 Quantità: 20
fill-cell 1 U.m.: CF
keys F9 Return Escape
see Confermato
choose Archivi > Chiudi tutte le finestre
do type
see Salvat
keys F9 Return Return Escape
see Da fatturare
at anna
start --client
press È la stessa
do type
row 1: Già nel DdT 1
row 2: Ordinata, da consegnare
keys Down Return
see Salvat
cell 1 U.m.: CF
