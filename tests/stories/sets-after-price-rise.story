# A set keeps the prices of its parts after they have risen: whoever raises them hears which one. What a customer
# brings back costs what he paid, though it was a set.
today 20/03/2026
steps take back
    keys Ctrl+N
    fill Tipo: #
    fill Cliente: C00002
    to-cell 1 Articolo
    type BAR
    keys Return
begin in counter
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: FT
fill Data: 10/03/2026
fill Cliente: C00002
to-cell 1 Articolo
type BAR
keys Return Return
cell 1 Prezzo: 30,00
cell 2 Prezzo: 45,00
fill-cell 2 Sconto: 5
fill-cell 3 Articolo: MAC
fill-cell 3 Quantità: 1
cell 3 Prezzo: 190,00
fill-cell 3 Prezzo: 50
keys F9 Return Return Escape
see Confermato
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Articoli
open Corredo
press Modifica
fill Variazione: 10
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
do take back: NC
keys Return
cell 1 Prezzo: 30,00
cell 2 Prezzo: 45,00
cell 2 Sconto: 5
fill-cell 3 Articolo: MAC
cell 3 Prezzo: 50,00
fill-cell 3 Quantità: 1
keys Ctrl+S
see Salvato
press Modifica
fill Cliente: C00001
keys Return
cell 2 Prezzo: 49,50
cell 2 Sconto:
fill Cliente: C00002
keys Return
cell 2 Prezzo: 45,00
cell 2 Sconto: 5
keys Escape
press Abbandona

# On a delivery note it stands below zero, as it is typed or corrected.
do take back: DT
type -1
keys Return
cell 2 Prezzo: 45,00
cell 2 Sconto: 5
fill-cell 2 Quantità: 1
cell 2 Prezzo: 49,50
cell 2 Sconto:
fill-cell 2 Quantità: -1
cell 2 Prezzo: 45,00
cell 2 Sconto: 5
keys Ctrl+S
press Salva così
see Salvato
choose Archivi > Chiudi tutte le finestre

# New sets, with the prices that their parts have.
choose Magazzino > Articoli
keys Ctrl+N Ctrl+2
fill Codice: SET6
fill Descrizione: Servizio da sei
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 6
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Articoli
open TAZ
press Modifica
fill Descrizione: Tazzine bianche
keys Ctrl+S
see Salvato
not see Prezzo di prima
press Modifica
fill Prezzo: 25
keys Ctrl+S
see Prezzo di prima nei kit: SET6
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Articoli
open Servizio
press Modifica
fill-cell 1 Prezzo: 25
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Variazione dei prezzi
pick Prezzo: Di vendita
fill Variazione: 10
press Varia
press Avvia
see Prezzi variati: 4. Prezzo di prima nei kit: SET6.
keys Return

# Nor is a supplier's list silent about them.
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Articoli
open Servizio
press Modifica
fill-cell 1 Prezzo: 27,50
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre
make file listino.txt: Codice|Prezzo di vendita;TAZ|30
choose Manutenzione > Importa…
pick Archivio: Articoli
file ~/listino.txt
press Importa
press Avvia
see Prezzo di prima nei kit: SET6
