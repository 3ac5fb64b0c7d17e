# An article's own code is typed again over itself: its row stays as it was, on movements, agreements, kits and lots.
today 31/03/2026
begin in stockroom
choose Magazzino > Movimenti di magazzino
keys Ctrl+N
fill Causale: INIZ
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 12
fill-cell 1 Valore unitario: 7
fill-cell 1 Articolo: TAZ
cell 1 Quantità: 12
cell 1 Valore unitario: 7,00
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre

choose Vendite > Accordi quadro
keys Ctrl+N
fill Codice: GARA26
fill Cliente: C00001
fill Valido al: 31/12/2026
fill-cell 1 Articolo: MAC
fill-cell 1 Vendita: 170
fill-cell 1 Articolo: MAC
cell 1 Vendita: 170,00
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre

choose Magazzino > Articoli
keys Ctrl+N Ctrl+2
fill Codice: DUO
fill Descrizione: Tazzine e macinacaffè
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 6
fill-cell 1 Prezzo: 20
fill-cell 1 Articolo: TAZ
cell 1 Quantità: 6
cell 1 Importo: 120,00
fill-cell 2 Articolo: MAC
keys Ctrl+S
see Salvato DUO
choose Archivi > Chiudi tutte le finestre

choose Magazzino > Lotti
keys Ctrl+N
fill Articolo: CAF
fill Lotto o matricola: A1
fill Produzione: 01/03/2026
fill Scadenza: 30/09/2026
keys Ctrl+S
see Salvato: A1
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Movimenti dei lotti
keys Ctrl+N
fill-cell 1 Lotto o matricola: A1
fill-cell 1 Quantità: 12
fill-cell 1 Lotto o matricola: A1
cell 1 Quantità: 12
keys Ctrl+S
see Salvato
quit
