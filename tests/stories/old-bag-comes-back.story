# Bags of 25 kg were sold, and hold 20 from now on. One of the old ones comes back: its 25 kg are credited, and are in stock.
today 07/09/2026
steps sell
    choose Archivi > Chiudi tutte le finestre
    choose Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: #
    fill Cliente: C00002
begin in counter
choose Magazzino > Articoli
keys Ctrl+N
fill Codice: SEME
fill Descrizione: Seme mais
fill Unità di misura: KG
fill Seconda unità: SA
fill Che contiene: 25
fill Prezzo: 4
keys Ctrl+S
do sell: FT
fill-cell 1 Articolo: SEME
fill-cell 1 U.m.: SA
fill-cell 1 Quantità: 2
keys F9 Return Return Escape
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Articoli
open SEME
press Modifica
fill Che contiene: 20
keys Ctrl+S
do sell: NC
fill-cell 1 Articolo: SEME
fill-cell 1 U.m.: SA
fill-cell 1 Quantità: 1
cell 1 Prezzo: 100,00
fill-cell 1 Quantità: 2
cell 1 Prezzo: 100,00
fill-cell 1 Quantità: 1
keys F9 Return Return Escape
see Confermato
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Articoli
open SEME
field Giacenza: -25

# What is sold now is a bag of today's, and so is one of these that comes back
do sell: FT
fill-cell 1 Articolo: SEME
fill-cell 1 U.m.: SA
fill-cell 1 Quantità: 3
cell 1 Prezzo: 80,00
keys F9 Return Return Escape
do sell: DT
fill-cell 1 Articolo: SEME
fill-cell 1 U.m.: SA
fill-cell 1 Quantità: -1
cell 1 Prezzo: 80,00
