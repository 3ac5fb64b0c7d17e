# The price that a customer was offered is his last quote's by its date, whenever it was typed, and costs no wait for each quote.
today 31/03/2026
steps quote
    keys Ctrl+N
    fill Cliente: C00002
    fill-cell 1 Articolo: MAC
    fill-cell 1 Quantità: 2
    fill-cell 1 Prezzo: #
steps order
    keys Ctrl+N
    type C00002
    keys Return
    type MAC
begin in counter
choose Vendite > Preventivi
do quote: 180
keys Ctrl+S
do quote: 181
keys Ctrl+S
do quote: 182
keys Ctrl+S
do quote: 183
keys Ctrl+S
do quote: 170
fill Data: 02/03/2026
keys Ctrl+S
see Salvat
open the network
at anna
start --client
press È la stessa
choose Ordini > Ordini clienti
do order
round trips 3: keys Return
see offerto a 183,00
type 2
keys Ctrl+S
see Salvat

# The next order knows what was offered meanwhile.
at server
do quote: 150
keys Ctrl+S
see Salvat
at anna
do order
keys Return
see offerto a 150,00
keys Escape
press Abbandona
quit
at server
quit
