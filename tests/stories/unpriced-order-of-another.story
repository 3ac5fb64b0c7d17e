# Typed goods that were ordered leave their order with the customer it was. What that had without a price, the next one has at his own; and a kit at its own price, not at those of its articles.
today 31/03/2026
steps show
    choose Archivi > Chiudi tutte le finestre
    choose #
begin in stockroom
choose Magazzino > Articoli
keys Ctrl+N Ctrl+2
fill Codice: SERVIZIO
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 2
fill-cell 1 Prezzo: 10
keys Ctrl+S
see Salvato
keys Escape
open MAC
press Modifica
press Listino…
pick Listino: 2 · Ingrosso
press Scegli
focus Prezzo di listino
type 150
keys Ctrl+S
do show: Archivi > Clienti e fornitori
open Hotel Gabbiano
press Modifica
press Condizioni
fill Listino: 2
keys Ctrl+S
do show: Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: SERVIZIO
fill Quanti kit: 3
press Inserisci
fill-cell 2 Articolo: MAC
fill-cell 2 Quantità: 3
fill-cell 2 Prezzo: 0
keys F9
press Continua
keys Return Escape
see Confermato

do show: Vendite > Documenti di vendita
keys Ctrl+N
fill Cliente: C00002
fill Tipo: DT
fill-cell 1 Articolo: SERVIZIO
press Inserisci
fill-cell 2 Articolo: MAC
fill-cell 2 Quantità: 2
keys Ctrl+S
row 1: Ordinata Ordine 1
keys Return
see Salvato
cell 1 Prezzo: 10,00
cell 2 Prezzo: 150,00
press Modifica
fill Cliente: C00003
cell 1 Articolo: TAZ
cell 1 Prezzo: 10,00
cell 2 Articolo: MAC
cell 2 Prezzo: 190,00
keys Escape
press Abbandona

# Whoever has named the order is asked, and finds the price again once the slip is mended.
keys Ctrl+N
fill Cliente: C00002
fill Tipo: DT
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
fill Da ordine n.: 1
see Hai già scritto MAC senza ordine
keys Return
fill Cliente: C00003
see altro cliente
press Continua
fill Cliente: C00002
cell 1 Articolo: MAC
cell 1 Prezzo: 150,00
