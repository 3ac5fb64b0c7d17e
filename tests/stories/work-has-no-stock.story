# Hours of work are sold, and none are in stock: neither statistics nor their card say that some are missing.
today 31/03/2026
begin in counter
choose Magazzino > Articoli
keys Ctrl+N
fill Codice: ORE
fill Descrizione: Manodopera
fill Prezzo: 32
pick A magazzino: No
keys Ctrl+S
see Salvato ORE
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: FT
fill Cliente: C00002
fill-cell 1 Articolo: ORE
fill-cell 1 Quantità: 7
fill-cell 2 Articolo: MAC
fill-cell 2 Quantità: 1
keys F9 Return Return Escape
see Confermato
choose Archivi > Chiudi tutte le finestre
choose Vendite > Stampe > Statistiche di vendita
pick Raggruppa per: Articolo
press Stampa
press Avvia
printed MAC | 5,00 | 1,00 | 190,00
printed ORE | 7,00 | 224,00
not printed -7,00
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Stampe > Schede degli articoli
fill Articolo da: ORE
fill a: ORE
press Stampa
press Avvia
printed Vendita | Fatt. 1 | 7,00 | 0,00 | 32,00
not printed -7,00
