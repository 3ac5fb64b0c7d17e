# However many invoices the year has, the server isn't asked about each of them before the next one.
today 12/03/2026
begin in counter
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: FT
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
keys F9 Return Return Escape
see Confermato
keys Ctrl+N
fill Tipo: FT
fill Cliente: C00002
press Righe
press Righe
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
keys F9 Return Return Escape
see Confermato
choose Archivi > Chiudi tutte le finestre
choose Vendite > Tabelle > Tipi di documento
open Numerazione di fatture
press Modifica
fill Ultimo numero: 50
keys Ctrl+S
choose Archivi > Chiudi tutte le finestre
open the network
at anna
start --client
press È la stessa
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: FT
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 2
keys Ctrl+S
see Salvato
round trips 9: keys F9
