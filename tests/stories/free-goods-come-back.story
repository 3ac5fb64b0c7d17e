# Crates that went out free of charge come back free of charge, also after he has paid for a lost one. Of samples that stay,
# and are bought then, what comes back was paid for.
today 20/03/2026
begin in counter
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: DT
fill Cliente: C00001
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 3
fill-cell 1 Prezzo: 0
fill-cell 2 Articolo: TAZ
fill-cell 2 Quantità: 2
fill-cell 2 Sconto: 100
keys F9
open Altra merce
keys Return Return Escape
see DdT 1
keys Ctrl+N
fill Tipo: DT
fill Cliente: C00001
fill-cell 1 Articolo: ZUC
fill-cell 1 Quantità: 10
fill-cell 2 Articolo: MAC
fill-cell 2 Quantità: -2
cell 2 Prezzo:
fill-cell 3 Articolo: TAZ
fill-cell 3 Quantità: -1
cell 3 Sconto: 100
picture free-goods-come-back
keys Ctrl+S
open Altra merce
see Salvato
steps credit
    keys Ctrl+N
    fill Tipo: NC
    fill Cliente: C00001
    fill-cell 1 Articolo: MAC
    fill-cell 1 Quantità: 1
    cell 1 Prezzo: #
    keys Escape
    press Abbandona
do credit:
keys Ctrl+N
fill Tipo: FT
fill Cliente: C00001
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
fill-cell 1 Prezzo: 180
keys Ctrl+S
see Salvato
keys Escape
do credit:
keys Ctrl+N
fill Tipo: FT
fill Cliente: C00001
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 5
fill-cell 1 Prezzo: 180
keys Ctrl+S
see Salvato
keys Escape
do credit: 180,00
keys Ctrl+N
fill Tipo: DT
fill Cliente: C00002
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 10
fill-cell 1 Prezzo: 0
keys Ctrl+S
see Salvato
keys Ctrl+N
fill Tipo: FT
fill Cliente: C00002
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 2
keys Ctrl+S
see Salvato
keys Ctrl+N
fill Tipo: NC
fill Cliente: C00002
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 1
cell 1 Prezzo: 22,50
