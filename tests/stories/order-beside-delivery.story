# An order that is looked at follows the deliveries that colleagues correct, and a movement that is written the stock.
today 31/03/2026
begin in counter
open the network
at anna
start --client
press È la stessa
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: DT
fill Da ordine n.: 1
fill-cell 1 Quantità: 20
keys Ctrl+S
see Salvato
at server
choose Ordini > Ordini clienti
open Bar Aurora
to-cell 2 Prezzo
grey Salva
keys F8
press OK
grey Salva
cell 1 Da evadere: 30
at anna
press Modifica
fill-cell 1 Quantità: 25
keys Ctrl+S
see Salvato
at server
seconds pass 5
cell 1 Da evadere: 25
caret 2 Prezzo
grey Salva
keys Escape
close

choose Magazzino > Movimenti di magazzino
keys Ctrl+N
fill-cell 1 Articolo: TAZ
field Giacenza: 45
to-cell 1 Quantità
type 3
at anna
press Modifica
fill-cell 1 Quantità: 30
keys Ctrl+S
see Salvato
at server
seconds pass 5
field Giacenza: 40
keys Return
cell 1 Quantità: 3
