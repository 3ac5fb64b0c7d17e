# Who types the order of a customer sees what he was offered, until the row has it.
today 31/03/2026
steps row
    fill Cliente: C00002
    fill-cell 1 Articolo: MAC
    fill-cell 1 Quantità: #
begin in counter
choose Vendite > Preventivi
keys Ctrl+N
do row: 2
fill-cell 1 Prezzo: 171,50
keys Ctrl+S
see Salvat
not see offerto
choose Archivi > Chiudi tutte le finestre
choose Ordini > Ordini clienti
keys Ctrl+N
do row: 2
see offerto a 171,50, preventivo 1 del 31/03/2026
picture offered-price
fill-cell 1 Prezzo: 171,50
to-cell 1 Quantità
not see offerto
choose Archivi > Chiudi tutte le finestre
press Abbandona

# At the usual price, with a discount on the whole quote
choose Vendite > Preventivi
keys Ctrl+N
do row: 2
fill Sconto: 10
keys Ctrl+S
see Salvat
choose Archivi > Chiudi tutte le finestre
choose Ordini > Ordini clienti
keys Ctrl+N
do row: 2
see offerto a 190,00, sconto sul totale 10, preventivo 2
fill Sconto: 10
to-cell 1 Quantità
not see offerto
picture offered-discount
choose Archivi > Chiudi tutte le finestre
press Abbandona

# More pieces were offered at a lower price
choose Vendite > Preventivi
keys Ctrl+N
do row: 10
fill-cell 1 Prezzo: 180
fill-cell 2 Articolo: MAC
fill-cell 2 Quantità: 50
fill-cell 2 Prezzo: 160
keys Ctrl+S
see Salvat
choose Archivi > Chiudi tutte le finestre
choose Ordini > Ordini clienti
keys Ctrl+N
do row: 10
see offerto a 180,00, preventivo 3
fill-cell 1 Quantità: 60
see offerto a 160,00, preventivo 3
choose Archivi > Chiudi tutte le finestre
press Abbandona

# A kit was offered as a whole, and is ordered in its parts
choose Vendite > Preventivi
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: BAR
fill-cell 1 Quantità: 1
fill-cell 1 Prezzo: 90
keys Ctrl+S
see Salvat
choose Archivi > Chiudi tutte le finestre
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: BAR
press Inserisci
see Corredo per bar offerto a 90,00, preventivo 4
kill
