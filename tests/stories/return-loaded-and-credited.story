# The warehouse takes goods back, and the office credits them next day: they come into stock once.
today 20/03/2026
begin in counter
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 3
keys F9 Return Return Escape
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Movimenti di magazzino
keys Ctrl+N
fill Causale: RESC
fill Cliente/fornitore: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
keys Ctrl+S
see Salvato
keys Escape Ctrl+N
fill Causale: ACQ
fill Cliente/fornitore: C00002
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 5
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
open Gabbiano
keys Ctrl+D
fill Tipo: NC
fill-cell 1 Quantità: 1
keys Ctrl+S
see ha già reso MAC: è nel carico
picture return-loaded
keys Return
fill Causale:
keys Ctrl+S
see Salvato

# The next one is for other goods: the load is credited, and what was bought from him hasn't come back.
keys Escape Ctrl+N
fill Tipo: NC
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
fill-cell 2 Articolo: TAZ
fill-cell 2 Quantità: 1
keys Ctrl+S
see Salvato
