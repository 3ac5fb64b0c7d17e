# Sixty packs for the season at 18,00, and two in between at 22,50. Ten that come back are of the sixty, and one may be of the two.
today 31/03/2026
steps new
    choose Archivi > Chiudi tutte le finestre
    choose Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: #
    fill Cliente: C00002
steps sell
    do new: FT
    fill-cell 1 Articolo: TAZ
    fill-cell 1 Quantità: #
steps confirm
    keys F9 Return Return Escape
    not see Da confermare
steps give up
    keys Escape
    press Abbandona
begin in counter
choose Magazzino > Articoli
do sell: 60
fill-cell 1 Prezzo: 18
do confirm
do sell: 2
do confirm

do new: NC
fill-cell 1 Articolo: TAZ
cell 1 Prezzo: 22,50
fill-cell 1 Quantità: 10
cell 1 Prezzo: 18,00
see ultimo prezzo 18,00, n. 1 del
picture returned-from-the-season
fill-cell 1 Quantità: 2
cell 1 Prezzo: 22,50
# More than he has ever had at once
fill-cell 1 Quantità: 61
cell 1 Prezzo: 22,50
# What was typed stays.
fill-cell 1 Prezzo: 2,50
fill-cell 1 Quantità: 12
cell 1 Prezzo: 2,50
do give up

do new: DT
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: -10
cell 1 Prezzo: 18,00
fill-cell 1 Quantità: -1
cell 1 Prezzo: 22,50
fill-cell 1 Quantità: 10
cell 1 Prezzo: 22,50
do give up

# A copy of the season's invoice keeps to it.
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
open FT 1
keys Ctrl+D
fill Tipo: NC
fill-cell 1 Quantità: 1
cell 1 Prezzo: 18,00
do give up

# Boxes for the season, and two single ones since
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Articoli
keys Ctrl+N
fill Codice: COPPE
fill Descrizione: Coppette
fill Unità di misura: PZ
fill Seconda unità: SC
fill Che contiene: 6
fill IVA: 22
fill Conto vendite: 40.01.001
fill Prezzo: 3,75
pick A magazzino: Sì
keys Ctrl+S
see Salvat
do new: FT
fill-cell 1 Articolo: COPPE
fill-cell 1 U.m.: SC
fill-cell 1 Quantità: 10
fill-cell 1 Prezzo: 18
do confirm
do new: FT
fill-cell 1 Articolo: COPPE
fill-cell 1 Quantità: 2
cell 1 Prezzo: 3,75
do confirm
do new: NC
fill-cell 1 Articolo: COPPE
fill-cell 1 Quantità: 2
cell 1 Prezzo: 3,75
fill-cell 1 Quantità: 7
cell 1 Prezzo: 3,00
fill-cell 1 Quantità: 2
fill-cell 1 U.m.: SC
cell 1 Prezzo: 18,00
do give up
