# Seed is kept by the kilo and ordered by the bag of 25. Three bags leave: who types the article and 3 has three bags on the delivery note, at the order's price, and the
# question tells what the order awaits
today 07/09/2026
steps sell
    choose Archivi > Chiudi tutte le finestre
    choose #
    keys Ctrl+N
begin in counter
choose Magazzino > Articoli
keys Ctrl+N
fill Codice: SEME
fill Descrizione: Seme mais
fill Unità di misura: KG
fill Seconda unità: SA
fill Che contiene: 25
fill Prezzo: 7
keys Ctrl+S
see Salvat
do sell: Ordini > Ordini clienti
fill Cliente: C00002
fill-cell 1 Articolo: SEME
fill-cell 1 U.m.: SA
fill-cell 1 Quantità: 3
field Totale: 640,50
keys F9 Return Escape
do sell: Vendite > Documenti di vendita
fill Tipo: DT
fill Cliente: C00002
fill-cell 1 Articolo: SEME
fill-cell 1 Quantità: 3
keys Ctrl+S
row 1: Ordinata: 3 SA Ordine 1 del 07/09/2026: 3 SA (75 KG) SEME
keys Return
see Salvato
field Totale: 640,50
cell 1 U.m.: SA
choose Archivi > Chiudi tutte le finestre
choose Ordini > Ordini clienti
row 2: Evaso
