# An article has two suppliers. Whoever gets the order reads his own code and asks his own price, also when the order
# was copied or written for the other; so does a load. Who isn't on its card reads nobody's code.
today 31/03/2026
begin in counter
choose Magazzino > Articoli
open MAC
press Modifica
press Acquisto
fill Fornitore: F00004
fill Suo codice: PADANO-1
fill Prezzo di acquisto: 90
press Fornitori…
fill-cell 2 Fornitore: F00005
fill-cell 2 Suo codice: ALTRO-2
fill-cell 2 Prezzo: 105
press OK
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre

choose Ordini > Ordini a fornitori
keys Ctrl+N
fill Fornitore: F00005
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 2
cell 1 Prezzo: 105,00
press Stampa
press Avvia
printed Vostro codice ALTRO-2
close
press Modifica
fill Fornitore: F00004
keys Return
cell 1 Prezzo: 90,00
keys Ctrl+S
keys Ctrl+D
fill Fornitore: F00005
keys Return
cell 1 Prezzo: 105,00
picture second-supplier
fill-cell 1 Prezzo: 104
fill Fornitore: F00004
cell 1 Prezzo: 104,00
choose Archivi > Chiudi tutte le finestre
press Abbandona

# He has agreed 10 % since.
choose Vendite > Classi di sconto
keys Ctrl+N
fill Cliente/fornitore: F00005
fill-cell 1 Articolo: MAC
fill-cell 1 Sconto: 10
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Movimenti di magazzino
keys Ctrl+N
fill Causale: ACQ
fill Cliente/fornitore: F00004
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 2
cell 1 Valore unitario: 90,00
fill Cliente/fornitore: F00005
cell 1 Valore unitario: 94,50
fill Cliente/fornitore: F00004
cell 1 Valore unitario: 90,00
