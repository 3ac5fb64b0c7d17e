# Ten cups were agreed at 5, four at 6 less 10 %, and left with notes. The invoice that pays them with others that stay here charges what was agreed, and the list's price for the others.
today 31/03/2026
steps new
    choose Archivi > Chiudi tutte le finestre
    choose Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: #
    fill Cliente: C00002
steps cups
    fill-cell 1 Articolo: TAZ
    fill-cell 1 Quantità: #
begin in counter
choose Vendite > Documenti di vendita
do new: DT
do cups: 10
fill-cell 1 Prezzo: 5
keys F9 Return Return Escape
see Da fatturare
do new: DT
do cups: 4
fill-cell 1 Prezzo: 6
fill-cell 1 Sconto: 10
keys F9 Return Return Escape
see Da fatturare
do new: FT
fill Causale: RIT
do cups: 30
keys Ctrl+S
open Di DdT da fatturare
see Salvato
cell 1 Importo: 360,00
cell 2 Importo: 21,60
cell 3 Importo: 50,00
field Totale: 526,55

# A price that is typed on the invoice stays, and the note's cups are those that have it.
close
press Elimina
press Elimina
do new: FT
fill Causale: RIT
do cups: 14
fill-cell 1 Prezzo: 7
keys Ctrl+S
open Di DdT da fatturare
see Salvato
cell 1 Importo: 98,00

# The note's discount was on all of it. The invoice has none, and charges what that left.
close
press Elimina
press Elimina
choose Vendite > Documenti di vendita
do new: DT
fill Sconto: 10
fill-cell 1 Articolo: ZUC
fill-cell 1 Quantità: 10
keys F9 Return Return Escape
see Da fatturare
do new: FT
fill Causale: RIT
fill-cell 1 Articolo: ZUC
fill-cell 1 Quantità: 10
keys Ctrl+S
open già ritirata
see Salvato
cell 1 Importo: 234,00

# The invoice was there before two of its notes, and gets its causal now.
close
press Elimina
press Elimina
do new: FT
do cups: 40
keys Ctrl+S
open Altra merce
see Salvato
do new: DT
do cups: 3
fill-cell 1 Prezzo: 8
keys Ctrl+S
open Altra merce
keys F9 Return Return Escape
see Da fatturare
do new: DT
do cups: 2
fill-cell 1 Prezzo: 9
keys Ctrl+S
keys F9 Return Return Escape
see Da fatturare
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
open FT
press Modifica
fill Causale: RIT
keys Ctrl+S
open Del DdT 4
open Del DdT 5
see Salvato
cell 1 Importo: 787,50
cell 2 Importo: 18,00
cell 3 Importo: 24,00
