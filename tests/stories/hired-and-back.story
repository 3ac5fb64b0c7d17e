# Two customers have a grinder each. The one that comes back is typed with a name, or the wrong one would keep his by the books.
today 31/03/2026
steps lend
    choose Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: DT
    fill Cliente: #
    fill Causale: VIS
    fill-cell 1 Articolo: MAC
    fill-cell 1 Quantità: 1
    keys F9 Return Return Escape
    see Confermato
    choose Archivi > Chiudi tutte le finestre
begin in counter
do lend: C00001
do lend: C00002
choose Magazzino > Movimenti di magazzino
keys Ctrl+N
pick Tipo: Tra depositi
fill Causale: VIS
fill Dal deposito: 05
fill Al deposito: 01
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
keys Ctrl+S
see Questa merce è da Bar Aurora, Hotel Gabbiano: scrivi chi la restituisce.
keys Return
focus Cliente/fornitore
type C00002
keys Ctrl+S
see Salvat
