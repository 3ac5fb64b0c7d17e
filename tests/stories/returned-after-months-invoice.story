# Eight packs at 18,00 and two at 22,50 are delivered in one month, and its invoice has both. Five that come back are of the eight.
today 20/03/2026
steps new
    choose Archivi > Chiudi tutte le finestre
    choose Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: #
    fill Cliente: C00002
steps deliver
    do new: DT
    press Cliente
    pick Raggruppa DdT: Sì
    press Righe
    fill-cell 1 Articolo: TAZ
    fill-cell 1 Quantità: #
begin in counter
choose Magazzino > Articoli
do deliver: 8
fill-cell 1 Prezzo: 18
keys F9 Return Return Escape
do deliver: 2
keys F9 Return Return Escape
choose Archivi > Chiudi tutte le finestre
choose Vendite > Fatturazione differita e stampa in serie
fill Data delle fatture: 20/03/2026
press Stampa
press Avvia
press Crea le fatture
keys Escape
do new: NC
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 5
cell 1 Prezzo: 18,00
# Typed again, two may be of the last two.
fill-cell 1 Quantità: 2
cell 1 Prezzo: 22,50
fill-cell 1 Quantità: 5
cell 1 Prezzo: 18,00
see ultimo prezzo 18,00
