# The warehouse takes goods back and the office credits them, or the other way round: they come into stock once.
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
press Salva così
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

# The next one is for other goods, as its clerk says: the load is credited, and what was bought from him hasn't come back.
keys Escape Ctrl+N
fill Tipo: NC
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
fill-cell 2 Articolo: TAZ
fill-cell 2 Quantità: 1
keys Ctrl+S
press Salva così
see Salvato

# Those were credited with their load: the warehouse is asked when they arrive.
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Movimenti di magazzino
keys Ctrl+N
fill Causale: RESC
fill Cliente/fornitore: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
keys Ctrl+S
see ha già reso MAC: è nella nota di credito del 20/03/2026
keys Return
fill Cliente/fornitore: C00001
keys Ctrl+S
see Salvato

# The customer was a slip: once he is corrected the question comes all the same.
keys Escape
open Bar Aurora
press Modifica
fill Cliente/fornitore: C00002
keys Ctrl+S
see ha già reso MAC: è nella nota di credito
press Salva così
see Salvato

# Two that came back with an older delivery note are credited one by one.
steps credit
    keys Ctrl+N
    fill Tipo: NC
    fill Cliente: C00001
    fill-cell 1 Articolo: MAC
    fill-cell 1 Quantità: 1
    keys Ctrl+S
steps credit what came back
    do credit
    see ha già reso MAC: è nel carico
    keys Return
    fill Causale:
    keys Ctrl+S
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: DT
fill Cliente: C00001
fill Data: 10/03/2026
fill Causale: RESC
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 2
keys Ctrl+S
see Salvato
keys Escape
do credit what came back
see Salvato
keys Escape
do credit what came back
see viene accreditata due volte
press Salva così
see Salvato
keys Escape
do credit
see Salvato

# What was only exchanged is never credited: after a season nobody is asked about it any more.
keys Escape Ctrl+N
fill Tipo: NC
fill Cliente: C00002
fill Data: 20/05/2026
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
keys Ctrl+S
see ha già reso MAC: è nel carico
keys Return
fill Data: 30/06/2026
keys Ctrl+S
see Salvato

# Credited late, it doesn't stand for what comes back in June.
steps next
    keys Escape Ctrl+N
    fill Tipo: #
    fill Cliente: C00002
    fill Data: 30/06/2026
    fill-cell 1 Articolo: MAC
    fill-cell 1 Quantità: 1
do next: NC
fill Causale:
keys Ctrl+S
press Salva così
see Salvato
do next: DT
fill Data: 20/06/2026
fill Causale: RESC
keys Ctrl+S
see ha già reso MAC: è nella nota di credito
press Salva così
see Salvato
do next: NC
keys Ctrl+S
see del 20/06/2026. Se è la stessa merce

# Each article is named. Where more is credited than was loaded, the rest comes in with a note of its own.
press Salva così
see Salvato
do next: DT
fill Data: 20/06/2026
fill Causale: RESC
fill-cell 1 Articolo: ZUC
fill-cell 1 Quantità: 2
keys Ctrl+S
see Salvato
do next: NC
fill-cell 2 Articolo: ZUC
fill-cell 2 Quantità: 2
fill-cell 3 Articolo: POSA
fill-cell 3 Quantità: 1
keys Ctrl+S
see MAC: è nel carico
see ZUC: è nel carico
see Se è la stessa merce, togli la causale RESC
picture return-of-two-articles
keys Return
fill-cell 2 Quantità: 3
keys Ctrl+S
see Se è la stessa merce, scrivila in un'altra nota di credito senza causale
