# A price list that is made of another price follows it, article by article; what was typed in it stays.
steps all shut
    choose Archivi > Chiudi tutte le finestre
steps article
    do all shut
    choose Magazzino > Articoli
    open #
    press Modifica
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
fill Descrizione: Negozi
pick Ricavati da: Prezzo di vendita
fill Variazione: -30
keys Ctrl+S
see Variazione dei prezzi
keys Escape
do all shut
choose Archivi > Clienti e fornitori
open Aurora
press Modifica
press Condizioni
fill Listino: 7
keys Ctrl+S
see Salvato

# One price is agreed, another goes up at once, and a third one in March.
do article: TAZ
press Listino…
press Scegli
press Vendita
field Prezzo di listino: 15,75
fill Prezzo di listino: 15
keys Ctrl+S
see Salvato TAZ
do article: ZUC
fill Prezzo: 30
keys Ctrl+S
not see listini
do article: MAC
press Vendita
fill Prossimo prezzo: 200
fill In vigore dal: 01/03/2026
keys Ctrl+S
see Salvato MAC

# A new article, on its card and by a sheet.
keys Ctrl+N
fill Codice: NEW01
fill Descrizione: Tazze grandi
fill Unità di misura: CF
fill IVA: 22
fill Prezzo: 20
keys Ctrl+S
see Salvato NEW01
do all shut
make file new.txt: Codice|Descrizione|Unità di misura|IVA|Prezzo;NEW02|Tazze piccole|CF|22|10;ZUC||||40
choose Manutenzione > Importa…
pick Archivio: Articoli
file ~/new.txt
press Importa
press Avvia
see Errori: 0
not see listini
keys Return
do all shut
do note
fill-cell 1 Articolo: TAZ
cell 1 Prezzo: 15,00
fill-cell 1 Quantità: 1
fill-cell 2 Articolo: ZUC
cell 2 Prezzo: 28,00
fill-cell 2 Quantità: 1
fill-cell 3 Articolo: MAC
cell 3 Prezzo: 133,00
fill-cell 3 Quantità: 1
fill-cell 4 Articolo: NEW01
cell 4 Prezzo: 14,00
fill-cell 4 Quantità: 1
fill-cell 5 Articolo: NEW02
cell 5 Prezzo: 7,00
keys Escape
press Abbandona
quit

# In March the list gives less: who closes the window behind the save has changed its prices all the same.
today 03/03/2026
start again COUNTER
do note
fill-cell 1 Articolo: MAC
cell 1 Prezzo: 140,00
keys Escape
press Abbandona

# These customers go on paying the former price, until it is taken out again.
do article: MAC
press Vendita
field Prezzo di listino: 140,00
fill Prezzo di listino: 133
keys Ctrl+S
see Salvato MAC
press Vendita
field Prezzo di listino: 133,00
press Modifica
press Vendita
fill Prezzo di listino: 0
keys Ctrl+S
see Salvato MAC
do all shut
choose Magazzino > Elaborazioni > Variazione dei prezzi
fill Listino: 7
pick Calcolalo con una variazione: No
fill Prezzo fisso: 133
fill Articolo da: MAC
fill a: MAC
press Varia
press Avvia
see Prezzi variati: 1
keys Return
choose Magazzino > Articoli
open MAC
press Modifica
press Vendita
field Prezzo di listino: 133,00
fill Prezzo di listino: 0
keys Ctrl+S
see Salvato MAC
do all shut
choose Vendite > Listini
open Negozi
press Modifica
fill Variazione: -25
keys Ctrl+S
see Variazione dei prezzi
keys Escape
do article: MAC
press Vendita
field Prezzo di listino: 150,00
do article: TAZ
fill Prezzo: 24
keys Ctrl+S
see Restano i prezzi scritti a mano nei listini: 7.
picture list-price-stays

# All are brought to fifty cents, and follow so. What was typed goes only when somebody says so.
do all shut
choose Vendite > Listini
open Negozi
press Varia i prezzi…
fill Arrotonda a: 0,50
press Varia
press Avvia
see Prezzi variati: 5
see Scritti a mano, restano: TAZ.
keys Return
do article: ZUC
fill Prezzo: 41
keys Ctrl+S
press Vendita
field Prezzo di listino: 31,00
do all shut
choose Vendite > Listini
open Negozi
press Varia i prezzi…
field Arrotonda a: 0,50
pick Lascia i prezzi scritti a mano: No
fill Variazione: -20
press Varia
press Avvia
see Prezzi variati: 6
keys Return
do all shut
choose Vendite > Listini
open Negozi
field Variazione: -20
do article: TAZ
press Vendita
field Prezzo di listino: 19,50
fill Prezzo di listino: 17
keys Ctrl+S
see Salvato TAZ
press Vendita
field Prezzo di listino: 17,00
press Modifica
press Vendita
fill Prezzo di listino: 0
keys Ctrl+S
see Salvato TAZ
press Vendita
field Prezzo di listino: 19,50

# A list in dollars keeps the rate at which it was made, until its prices are varied again.
steps dollar
    do all shut
    choose Contabilità > Valute
    open Dollaro USA
    press Modifica
    fill Cambio in euro: #
    keys Ctrl+S
do dollar: 1,10
do all shut
choose Vendite > Listini
keys Ctrl+N
fill Numero: 8
fill Descrizione: Estero
fill Valuta: US
pick Ricavati da: Prezzo di vendita
keys Ctrl+S
see Variazione dei prezzi
keys Escape
do dollar: 1,20
do article: ZUC
fill Prezzo: 100
keys Ctrl+S
press Listino…
pick Listino: 8 · Estero
press Scegli
press Vendita
field Prezzo di listino: 110,00
do all shut
choose Vendite > Listini
open Estero
press Varia i prezzi…
press Varia
press Avvia
see Prezzi variati: 6.
keys Return
do article: ZUC
fill Prezzo: 200
keys Ctrl+S
press Vendita
field Prezzo di listino: 240,00
