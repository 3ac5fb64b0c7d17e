# "Evadi" stands open while a colleague changes the order: what was ticked is delivered, and nothing twice.
today 31/03/2026
begin in counter
open the network
at anna
start --client
press È la stessa
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 2
fill-cell 2 Articolo: TAZ
fill-cell 2 Quantità: 30
fill-cell 3 Articolo: ZUC
fill-cell 3 Quantità: 4
press Evasione
pick Evasione: Con un movimento
keys F9 Return Escape
see Confermato
keys F6 Down Space Down Down Space

# Its first row goes
at server
choose Ordini > Ordini clienti
open Hotel Gabbiano
press Modifica
to-cell 1 Articolo
keys Ctrl+E Ctrl+S
see Salvato
at anna
seconds pass 5
press Evadi
cell 1 Articolo: TAZ
cell 1 Quantità: 30
keys Escape
press Abbandona
keys F6 Down Down Space

# Most of what is ticked is delivered
at server
keys F6
press Evadi
fill-cell 1 Quantità: 25
keys Ctrl+S
see Salvato
at anna
seconds pass 5
press Evadi
see Gli ordini sono cambiati
press OK
press Evadi
cell 1 Articolo: TAZ
cell 1 Quantità: 5
