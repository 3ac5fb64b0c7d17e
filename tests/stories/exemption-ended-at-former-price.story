# A customer keeps last month's price in the copy of his invoice. His exemption has ended by the next one.
today 20/03/2026
steps exemption
    choose Archivi > Clienti e fornitori
    open Hotel Gabbiano
    press Modifica
    press Condizioni
    fill Aliquota IVA: #
    keys Ctrl+S
    see Salvat
    choose Archivi > Chiudi tutte le finestre
begin in counter
do exemption: N3.1
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: FT
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
cell 1 IVA: N3.1
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Articoli
open MAC
press Modifica
fill Prezzo: 250
keys Ctrl+S
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
open Gabbiano
keys Ctrl+D
fill-cell 1 Quantità: 3
keys Ctrl+S
see da 190 a 250
press Lascia così
see Salvato
choose Archivi > Chiudi tutte le finestre
do exemption: 22
choose Vendite > Documenti di vendita
open 570,00
keys Ctrl+D Ctrl+S
see Le condizioni sono cambiate: IVA
not see da 190 a 250
keys Return
cell 1 IVA: 22
cell 1 Prezzo: 190,00
keys Ctrl+S
see Salvato
