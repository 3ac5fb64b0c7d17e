# A customer has got a discount since his invoice. Its credit note gives back what he paid, also where his code is typed
# again, or another one by a slip.
today 31/03/2026
begin in counter
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: FT
fill Cliente: C00002
fill Data: 10/03/2026
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
fill-cell 2 Articolo: #
fill-cell 2 Descrizione: Posa
fill-cell 2 Quantità: 1
fill-cell 2 Prezzo: 50
fill-cell 2 IVA: 22
keys F9 Return Return Escape
see Confermato
choose Archivi > Chiudi tutte le finestre
choose Archivi > Clienti e fornitori
open Gabbiano
press Modifica
press Condizioni
fill Sconto: S2
keys Ctrl+S
see Salvat
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
open FT 1
keys Ctrl+D
fill Tipo: NC
field Totale: 292,80
fill Cliente: C00002
field Sconto:
field Totale: 292,80
fill Cliente: C00001
fill Cliente: C00002
fill Cliente: C00001
fill Cliente: C00002
field Sconto:
field Totale: 292,80
keys F9 Return Return Escape
see Confermato
