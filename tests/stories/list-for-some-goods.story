# A new list that is made for some goods has no others: neither new articles, nor when its rule changes.
steps all shut
    choose Archivi > Chiudi tutte le finestre
steps note
    choose Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: DT
    fill Cliente: aurora
today 20/02/2026
begin in counter
choose Vendite > Listini
keys Ctrl+N
fill Numero: 7
fill Descrizione: Macchine
pick Ricavati da: Prezzo di vendita
fill Variazione: -30
keys Ctrl+S
see Variazione dei prezzi
fill Articolo da: MAC
fill a: MAC
press Varia
see Gli altri articoli restano fuori dal listino.
picture list-for-some-goods
press Avvia
see Prezzi variati: 1.
keys Return

# the window stays open, and a second list is made
choose Vendite > Listini
keys Ctrl+N
fill Numero: 8
fill Descrizione: Tazze
pick Ricavati da: Prezzo di vendita
fill Variazione: -10
keys Ctrl+S
see Variazione dei prezzi
field Listino: 8
field Articolo da:
do all shut

choose Archivi > Clienti e fornitori
open Aurora
press Modifica
press Condizioni
fill Listino: 7
keys Ctrl+S
see Salvato
do all shut
choose Magazzino > Articoli
keys Ctrl+N
fill Codice: NEW01
fill Descrizione: Tazze grandi
fill Unità di misura: CF
fill IVA: 22
fill Prezzo: 20
keys Ctrl+S
see Salvato NEW01
do note
fill-cell 1 Articolo: MAC
cell 1 Prezzo: 133,00
fill-cell 1 Quantità: 1
fill-cell 2 Articolo: TAZ
cell 2 Prezzo: 22,50
fill-cell 2 Quantità: 1
fill-cell 3 Articolo: NEW01
cell 3 Prezzo: 20,00
keys Escape
press Abbandona
do all shut
choose Vendite > Listini
open Macchine
press Modifica
fill Variazione: -20
keys Ctrl+S
see Variazione dei prezzi
press Varia
see per gli articoli che contiene
press Avvia
see Prezzi variati: 1.
keys Return
do all shut
choose Magazzino > Articoli
open MAC
press Modifica
fill Prezzo: 200
keys Ctrl+S
see Salvato MAC
do note
fill-cell 1 Articolo: MAC
cell 1 Prezzo: 160,00
fill-cell 1 Quantità: 1
fill-cell 2 Articolo: TAZ
cell 2 Prezzo: 22,50
keys Escape
press Abbandona
