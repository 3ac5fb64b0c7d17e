# Ten bags were fetched and are paid now, while others of a former invoice are still here. Whoever has named the delivery note isn't asked about these as well.
today 31/03/2026
steps new
    choose Archivi > Chiudi tutte le finestre
    choose Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: #
    fill Cliente: C00002
begin in counter
choose Vendite > Documenti di vendita
do new: FT
fill Causale: RIT
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 5
keys F9 Return Return Escape
see Da ritirare
do new: DT
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 10
keys Ctrl+S
open Altra merce
see Salvato
keys F9 Return Return Escape
see Da fatturare
do new: FT
fill Causale: RIT
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 10
keys Ctrl+S
open già ritirata
see Salvato
