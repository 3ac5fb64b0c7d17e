# What comes back in parts is credited by several notes, unless they have more than was sold within a year: the last one may be another once more.
today 18/06/2026
steps sold
    choose Archivi > Chiudi tutte le finestre
    choose Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: FT
    fill Cliente: C00002
    fill Data: #
    fill-cell 1 Articolo: TAZ
steps returned
    choose Archivi > Chiudi tutte le finestre
    choose Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: NC
    fill Cliente: C00002
    fill-cell 1 Articolo: TAZ
    fill-cell 1 Quantità: #
    keys Ctrl+S
begin in counter
choose Magazzino > Articoli
do sold: 10/02/2026
fill-cell 1 Quantità: 5
keys F9 Return Return Escape
see Confermato
do returned: 2
see Salvato
do returned: 4
see Hotel Gabbiano ha già reso TAZ: è nella nota di credito da confermare del 18/06/2026, con quantità 2
keys Escape Escape
press Abbandona
do sold: 18/06/2026
fill-cell 1 Quantità: 10
keys F9 Return Return Escape
see Confermato
do returned: 6
see Salvato
do returned: 4
see Salvato
do returned: 3
see Salvato
do returned: 5
see Hotel Gabbiano ha già reso TAZ: è nella nota di credito da confermare del 18/06/2026, con quantità 2
picture returned-in-parts
press Salva così
see Salvato
