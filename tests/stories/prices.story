# A price list, a discount class and an agreement are typed and printed, and a quote takes the class's prices.
today 31/03/2026
begin in counter
choose Vendite > Listini
keys Ctrl+N
fill Numero: 1
fill Descrizione: Ingrosso
grey Variazione
pick Ricavati da: Prezzo di vendita
fill Variazione: -10
picture price-list
keys Ctrl+S
field Variazione: -10
press Varia
press Avvia
keys Return
close
see Salvato: Ingrosso
keys Escape
row 1: 1 Ingrosso
close

choose Vendite > Classi di sconto
keys Ctrl+N
fill Cliente/fornitore: C00002
fill-cell 1 Articolo: TAZ
cell 1 Descrizione: Tazzine
fill-cell 1 Sconto: 10+5
fill-cell 2 Articolo: MAC
fill-cell 2 Prezzo netto: 170
picture discount-class
press Cerca articolo…
type TA
keys Return
caret 1 Articolo
keys Ctrl+S
see Salvato: Hotel Gabbiano
keys Escape
row 1: C00002 Gabbiano
# a copy is for somebody else
open Gabbiano
keys Ctrl+D
field Cliente/fornitore:
fill Cliente/fornitore: C00002
see Ha già una classe di sconto
fill Cliente/fornitore: C00001
cell 1 Sconto: 10+5
# a row whose code is emptied goes without a question
fill-cell 3 Articolo: ZUC
fill-cell 3 Sconto: 5
fill-cell 3 Articolo:
keys Ctrl+S
see Salvato: Bar Aurora
close
close

choose Vendite > Accordi quadro
keys Ctrl+N
grey Importa…
fill Codice: GARA26
fill Descrizione: Fornitura delle mense
fill Cliente: C00003
fill Valido dal: 01/01/2026
fill Valido al: 31/12/2026
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 500
fill-cell 1 Articolo: ZUC
cell 1 Quantità: 500
cell 1 Vendita: 26,00
fill-cell 1 Vendita: 21
picture agreement
keys Ctrl+S
see Salvato
keys Escape
close

choose Vendite > Elenco degli accordi quadro
pick Con le righe di ogni accordo: Sì
picture agreements-panel
press Stampa
press Avvia
printed ZUC | Zucchero | 500,00 | 21,00
picture of page agreements
close
pick Stampa: Analisi per articolo
press Stampa
press Avvia
printed ZUC | GARA26 | 01/01/2026 | 31/12/2026 | 21,00
picture of page agreements-by-article
close
close

choose Vendite > Listino prezzi
picture price-list-panel
press Stampa
press Avvia
printed TAZ | Tazzine | 22,50 | 27,45
not printed BAR
picture of page price-list-print
close
pick Stampa: Kit con i componenti
press Stampa
press Avvia
printed BAR | Corredo per bar | 99,00 | 120,78
picture of page kit-list
close
close

choose Magazzino > Articoli
open MAC
press Stampe…
type p
printed Listino di vendita | 190,00
printed 1 · Ingrosso | 171,00
picture of page article-prices
close
close
close

# a new year's prices come into the list that is made of them
choose Magazzino > Articoli
open Tazzine
press Modifica
fill Prezzo: 30
keys Ctrl+S
press Listino…
press Scegli
press Vendita
field Prezzo di listino: 27,00
choose Archivi > Chiudi tutte le finestre

choose Vendite > Preventivi
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: TAZ
cell 1 Sconto: 10+5
fill-cell 2 Articolo: MAC
cell 2 Prezzo: 170,00
kill
