# An invoice of ordered goods was wrong: it is credited whole and written again. The order has counted them since the first one.
today 31/03/2026
steps close
    choose Archivi > Chiudi tutte le finestre
steps the order
    do close
    choose Ordini > Ordini clienti
    open Gabbiano
steps confirm
    keys F9 Return Return Escape
    see Confermato
begin in counter
choose Magazzino > Articoli
keys Ctrl+N
fill Codice: IMP
fill Descrizione: Impianto a corpo
pick A magazzino: No
keys Ctrl+S
see Salvato
do close
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 6
fill-cell 2 Articolo: IMP
fill-cell 2 Quantità: 1
fill-cell 2 Prezzo: 20000
keys F9 Return Escape
see Confermato
press Evadi…
press Evadi
fill Tipo: FT
fill-cell 1 Quantità: 2
fill-cell 2 Prezzo: 5000
keys Ctrl+S
press È una parte
see Salvat
do close
choose Vendite > Documenti di vendita
open Gabbiano
do confirm
keys Ctrl+D
fill Tipo: NC
do confirm
do close
choose Vendite > Documenti di vendita
open FT 1
keys Ctrl+D Ctrl+S
row 1: Della fattura 1, accreditata
row 2: Ordinata, da consegnare
keys Return
see Salvat
do confirm
do the order
cell 1 Da evadere: 4
press Evadi…
press Evadi
fill Tipo: FT
cell 2 Prezzo: 15.000,00

# The next part is a copy of the invoice that stands: it is the order's.
keys Escape
press Abbandona
do close
choose Vendite > Documenti di vendita
open FT 2
keys Ctrl+D Ctrl+S
row 1: Ordinata, da consegnare
