# Goods are typed for the wrong customer, who has ordered the like. They stand where they were typed; once he is corrected they leave his order, and the next one's is asked about.
today 31/03/2026
steps show
    choose Archivi > Chiudi tutte le finestre
    choose #
steps order
    do show: Ordini > Ordini clienti
    keys Ctrl+N
    fill Cliente: #
steps confirm
    keys F9 Return Escape
    see Confermato
begin in counter
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 50
fill-cell 1 Prezzo: 9
fill-cell 2 Articolo: MAC
fill-cell 2 Quantità: 6
fill-cell 2 Prezzo: 170
fill-cell 3 Articolo: #
fill-cell 3 Descrizione: Con targhetta
press Spese e acconti
fill Caparra: 100
press Riferimenti
fill Annotazioni: Cucina
do confirm
do order: C00003
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 6
fill-cell 1 Prezzo: 180
do confirm

do show: Vendite > Documenti di vendita
keys Ctrl+N
fill Cliente: C00002
fill Tipo: DT
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 2
fill-cell 2 Articolo: #
fill-cell 2 Descrizione: Rosso
fill-cell 3 Articolo: ZUC
fill-cell 3 Quantità: 5
fill-cell 4 Articolo: TAZ
fill-cell 4 Quantità: 10
keys Ctrl+S
row 1: Ordinata Ordine 2
keys Return
see Salvato
cell 1 Articolo: MAC
cell 1 Prezzo: 170,00
cell 2 Descrizione: Rosso
cell 3 Descrizione: Con targhetta
cell 4 Articolo: ZUC
cell 5 Articolo: TAZ
cell 5 Prezzo: 9,00

press Modifica
fill Cliente: C00003
not see altro cliente
cell 1 Articolo: MAC
cell 1 Quantità: 2
cell 1 Prezzo: 190,00
cell 3 Articolo: ZUC
cell 4 Prezzo: 22,50
keys Ctrl+S
row 1: Ordinata Ordine 3
keys Return
press Salva così
see Salvato
cell 1 Prezzo: 180,00
cell 3 Articolo: ZUC
cell 4 Articolo: TAZ
do show: Ordini > Ordini clienti
row 2: Confermato
row 3: Evaso in parte

# What the order says of the whole document goes with it, too.
do show: Vendite > Documenti di vendita
keys Ctrl+N
fill Cliente: C00002
fill Tipo: FT
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
keys Ctrl+S
row 1: Ordinata Ordine 2
keys Return
see Salvato
press Riferimenti
field Annotazioni: Cucina
press Spese e acconti
field Caparra: 100,00
press Modifica
press Righe
fill Cliente: C00001
cell 1 Prezzo: 190,00
press Spese e acconti
field Caparra:
press Riferimenti
field Annotazioni:
keys Ctrl+S
see Salvato
do show: Ordini > Ordini clienti
row 2: Confermato

# A line of the order that somebody has completed is his own, and stays.
do show: Vendite > Documenti di vendita
keys Ctrl+N
fill Cliente: C00002
fill Tipo: DT
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
keys Ctrl+S
row 1: Ordinata Ordine 2
keys Return
see Salvato
press Modifica
fill-cell 2 Descrizione: Con targhetta, per Mario
fill Cliente: C00001
cell 1 Prezzo: 190,00
cell 2 Descrizione: Con targhetta, per Mario
