# Work is ordered at a discount: whoever types what that leaves charges all of it, and a part takes off no more
# than its share. A day of eight hours has its price, and is no lump sum.
today 31/03/2026
steps close
    choose Archivi > Chiudi tutte le finestre
steps order
    do close
    choose Ordini > Ordini clienti
    keys Ctrl+N
    fill Cliente: C00002
    fill-cell 1 Articolo: POSA
    fill-cell 1 Quantità: 1
steps confirm
    keys F9 Return Escape
    see Confermato
steps invoice
    do close
    choose Ordini > Ordini clienti
    open #
    press Evadi…
    press Evadi
    fill Tipo: FT
begin in counter
choose Magazzino > Articoli
open Posa
press Modifica
fill Seconda unità: GG
fill Che contiene: 8
keys Ctrl+S
do order
fill-cell 1 U.m.: GG
do confirm
do invoice: 332,80
cell 1 Importo: 320,00
keys Ctrl+S
see Salvat

do order
fill-cell 1 Prezzo: 1000
fill-cell 1 Sconto: 10
do confirm
do close
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: FT
fill Cliente: C00002
fill-cell 1 Articolo: POSA
fill-cell 1 Quantità: 1
fill-cell 1 Prezzo: 900
keys Ctrl+S
row 1: Ordinata
keys Return
see Salvat

do order
fill-cell 1 Prezzo: 10000
fill-cell 1 Sconto: =500
do confirm
do invoice: 9.880
fill-cell 1 Prezzo: 4000
keys Ctrl+S
see restano da fatturare 9.500, e qui sono 3.500
press È una parte
see Salvat
do invoice: 9.880
cell 1 Importo: 6.000,00
fill-cell 1 Sconto: 10
keys Ctrl+S
see Salvat

# Who is credited the last part gets what it cost.
do close
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: NC
fill Cliente: C00002
fill-cell 1 Articolo: POSA
fill-cell 1 Quantità: 1
cell 1 Importo: 5.400,00
