# A tailor's note gives the customer's cloth back. Lining of ours on it would stay in our stock: who saves it reads how to
# write it, once.
today 31/03/2026
begin in counter
choose Magazzino > Movimenti di magazzino
keys Ctrl+N
fill Causale: TERE
fill Cliente/fornitore: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: DT
fill Cliente: C00002
fill Causale: TERU
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
fill-cell 2 Articolo: TAZ
fill-cell 2 Quantità: 3
fill-cell 3 Articolo: POSA
fill-cell 3 Quantità: 1
fill-cell 4 Articolo: TAZ
fill-cell 4 Quantità: 2
keys Ctrl+S
see questa tua resta in giacenza: TAZ.
keys Return
caret 2 Articolo
keys Ctrl+S
press Salva così
see Salvato
press Modifica
fill-cell 3 Quantità: 2
keys Ctrl+S
see Salvato

# A machine that nobody had written down as it came in is his once it has no price; and the repair itself was never on a
# shelf, though its article says so.
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Articoli
keys Ctrl+N
fill Codice: RIPARA
fill Descrizione: Riparazione
fill Prezzo: 40
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: DT
fill Cliente: C00002
fill Causale: TERU
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
see se è del cliente togli il prezzo
fill-cell 1 Prezzo: 0
fill-cell 2 Articolo: RIPARA
fill-cell 2 Quantità: 1
cell 2 Prezzo: 40,00
keys Ctrl+S
see Salvato
