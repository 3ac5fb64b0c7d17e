# Typed goods are for two orders that leave only whole, and the second one's aren't all in stock. The first gets its own; the others stay as they were typed, and Norvo asks about them.
today 31/03/2026
steps show
    choose Archivi > Chiudi tutte le finestre
    choose #
steps order
    do show: Ordini > Ordini clienti
    keys Ctrl+N
    fill Cliente: C00002
    fill-cell 1 Articolo: MAC
    fill-cell 1 Quantità: #
    fill-cell 1 Prezzo: 170
    press Evasione
    pick Evasione parziale: No
    keys F9 Return Escape
    see Confermato
begin in counter
choose Manutenzione > Impostazioni dell'azienda
press Ordini
pick Evadi solo ciò che è in giacenza: Sì
press Salva
do order: 4
do order: 5
do show: Vendite > Documenti di vendita
keys Ctrl+N
fill Cliente: C00002
fill Tipo: DT
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 6
keys Ctrl+S
row 1: Ordinata Ordini 1, 2: MAC
keys Return
see La merce dell'ordine non è in giacenza
cell 1 Quantità: 4
cell 1 Prezzo: 170,00
cell 2 Quantità: 2
cell 2 Prezzo: 190,00
keys Ctrl+S
row 1: Ordinata Ordine 2
open Altra merce
see Salvato
do show: Ordini > Ordini clienti
row 2: Evaso
row 3: Confermato

# So has a movement.

# So does a movement.
do show: Vendite > Documenti di vendita
row 1: DT
press Elimina
press Elimina
do show: Magazzino > Movimenti di magazzino
keys Ctrl+N
pick Tipo: Scarico
fill Causale: VEN
fill Cliente/fornitore: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 6
keys Ctrl+S
row 1: Ordinata Ordini 1, 2: MAC
keys Return
see La merce dell'ordine non è in giacenza
cell 1 Quantità: 4
cell 2 Quantità: 2
keys Ctrl+S
open Altra merce
see Salvato
do show: Ordini > Ordini clienti
row 2: Evaso
row 3: Confermato
