# A credit note for an invoice of two delivery notes, one of which is credited already: typed for another customer it has
# all goods again, each with what was written below it, and keeps a line about another note that somebody has typed.
today 31/03/2026
steps copy
    choose Archivi > Chiudi tutte le finestre
    choose Vendite > Documenti di vendita
    open FT 1
    keys Ctrl+D
    fill Tipo: NC
begin in counter
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: DT
fill Data: 10/03/2026
fill Cliente: C00001
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 2
fill-cell 2 Articolo: #
fill-cell 2 Descrizione: Rosso
keys F9 Return Return Escape
keys Ctrl+N
fill Tipo: DT
fill Data: 10/03/2026
fill Cliente: C00001
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 2
fill-cell 2 Articolo: #
fill-cell 2 Descrizione: Blu
keys F9
open Altra merce
keys Return Return Escape
choose Archivi > Chiudi tutte le finestre
choose Vendite > Fatturazione differita e stampa in serie
fill Data delle fatture: 31/03/2026
press Stampa
press Avvia
press Crea le fatture
keys Return Escape
do copy
cell 1 Descrizione: DdT nr. 1 del 10/03/26
cell 2 Articolo: MAC
cell 4 Descrizione: DdT nr. 2 del 10/03/26
to-cell 1 Articolo
keys Ctrl+E Ctrl+E Ctrl+E
keys F9 Return Return Escape
see Confermato
do copy
cell 2 Articolo: MAC
cell 3 Descrizione: Rosso
cell 4 Articolo:
fill-cell 4 Articolo: #
fill-cell 4 Descrizione: DdT nr. 9 del 31/03/26
fill Cliente: C00002
cell 1 Articolo: MAC
cell 2 Descrizione: Rosso
cell 3 Articolo: TAZ
cell 4 Descrizione: Blu
cell 5 Descrizione: DdT nr. 9 del 31/03/26
