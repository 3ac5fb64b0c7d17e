# Of 70 packets 50 are paid and fetched later, and 30 are ordered: the future stock says that they aren't enough, as the list of what is available does.
today 31/03/2026
begin in counter
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: FT
fill Cliente: C00002
fill Causale: RIT
fill-cell 1 Articolo: ZUC
fill-cell 1 Quantità: 50
fill-cell 2 Articolo: MAC
fill-cell 2 Quantità: 2
keys F9 Return Return Escape
see Da ritirare
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Disponibilità degli articoli
press Stampa
press Avvia
printed ZUC | 70,00 | 80,00 | -10,00
keys Escape
choose Archivi > Chiudi tutte le finestre
choose Ordini > Giacenza futura
press Stampa
press Avvia
printed 70,00 | -80,00 | -10,00 | *
printed Già pagata, da ritirare | 6,00 | -2,00 | 4,00
