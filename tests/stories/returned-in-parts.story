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
steps note
    choose Archivi > Chiudi tutte le finestre
    choose Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: NC
    fill Cliente: C00002
    fill-cell 1 Articolo: #
    fill-cell 1 Quantità: 1
steps returned
    do note: TAZ
    fill-cell 1 Quantità: #
    keys Ctrl+S
begin in counter
choose Magazzino > Articoli
open POSA
press Modifica
fill Conto vendite: 40.01.001
keys Ctrl+S
see Salvato
do sold: 10/02/2026
fill-cell 1 Quantità: 5
fill-cell 2 Articolo: POSA
fill-cell 2 Quantità: 2
keys F9 Return Return Escape
see Confermato
do note: POSA
keys Ctrl+S
see Salvato
do note: POSA
keys Ctrl+S
see Hotel Gabbiano ha già reso POSA
keys Escape Escape
press Abbandona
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
