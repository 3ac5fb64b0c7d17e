# A customer and an article that others name can't go: they are marked as deleted, here under an invoice that isn't
# saved yet. It is refused as if they were typed now: nobody could enter its money.
today 31/03/2026
begin in counter
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Cliente: C00001
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
keys F9 Return Return Escape
see Confermato
keys Ctrl+N
fill Cliente: C00001
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 2
fill-cell 2 Articolo: TAZ
fill-cell 2 Quantità: 2
choose Magazzino > Articoli
open MAC
keys Escape
press Elimina
press Segna
close
choose Archivi > Clienti e fornitori
open Aurora
keys Escape
press Elimina
press Segna
close
keys F9
open Altra merce
see Cliente: Questo codice è stato eliminato dall'archivio
fill Cliente: C00002
keys F9
see Questo codice è stato eliminato dall'archivio
fill-cell 1 Articolo: POSA
fill-cell 1 Quantità: 1
keys F9 Return Return Escape
see Confermato
