# A firm makes a causal for its samples and one for the goods of others, and says no more than what they are: they have their places.
today 31/01/2026
begin in counter
choose Magazzino > Causali di magazzino
keys Ctrl+N
fill Codice: CAMP
fill Descrizione: Campioni gratuiti
pick Movimento: Carico da acquisto
field Al deposito: 01
pick Movimento: Altro scarico
field Al deposito:
field Dal magazzino: 01
field Dal deposito: 01
pick Da fatturare: No
keys Ctrl+S
see Salvato CAMP
fill Codice: CLAV
fill Descrizione: Merce da lavorare per terzi
pick Movimento: Altro carico
pick Merce: Merce di terzi
field Al deposito: 50
fill Al deposito: 08
keys Ctrl+S
see quelli che iniziano con 5 sono per la merce di terzi
fill Al deposito: 51
keys Ctrl+S
see Salvato CLAV
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: DT
fill Cliente: C00002
fill Causale: CAMP
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 2
keys F9 Return Return Escape
see Confermato
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Articoli
row 2: MAC 4
