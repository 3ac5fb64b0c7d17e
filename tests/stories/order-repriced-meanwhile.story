# A colleague corrects the price on an order while its goods are typed into a delivery note, or a load: who saves that hears it, once.
today 31/03/2026
steps order
    choose Ordini > #
    keys Ctrl+N
steps goods
    fill-cell 1 Articolo: TAZ
    fill-cell 1 Quantità: 3
    fill-cell 1 Prezzo: 22,50
    keys F9 Return Escape
    see Confermato
steps correct
    press Modifica
    fill-cell 1 Prezzo: 20
    keys Ctrl+S
    see Salvato
begin in counter
do order: Ordini clienti
fill Cliente: C00002
do goods
open the network
at anna
start --client
press È la stessa
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: DT
fill Cliente: C00002
fill Da ordine n.: 1
cell 1 Prezzo: 22,50
at server
do correct
at anna
seconds pass 1
keys Ctrl+S
see nell'ordine è cambiato il prezzo di TAZ
picture order-repriced-meanwhile
keys Return
fill-cell 1 Prezzo: 20
keys Ctrl+S
see Salvato

at server
do order: Ordini a fornitori
fill Fornitore: F00004
do goods
at anna
choose Magazzino > Movimenti di magazzino
keys Ctrl+N
fill Causale: ACQ
fill Cliente/fornitore: F00004
fill Da ordine n.: 1
cell 1 Valore unitario: 22,50
at server
do correct
at anna
seconds pass 1
keys Ctrl+S
see nell'ordine è cambiato il prezzo di TAZ
keys Return
fill-cell 1 Valore unitario: 20
keys Ctrl+S
see Salvato
