# A customer in dollars owes nothing more once all that he had has come back, whatever the dollar is worth by then.
today 31/03/2026
steps rate
    choose Contabilità > Valute
    open Dollaro USA
    press Modifica
    fill Cambio in euro: #
    keys Ctrl+S
    choose Archivi > Chiudi tutte le finestre
    choose Vendite > Documenti di vendita
begin in counter
do rate: 1,25
keys Ctrl+N
fill Tipo: FT
fill Cliente: C00002
press Cliente
fill Valuta: US
press Righe
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
fill-cell 1 Prezzo: 500
keys F9 Return Return Escape
choose Archivi > Chiudi tutte le finestre
do rate: 1
keys Ctrl+N
fill Tipo: NC
fill Cliente: C00002
press Cliente
fill Valuta: US
field Cambio: 1,000000
press Righe
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
cell 1 Prezzo: 500,00
press Cliente
field Cambio: 1,250000
field Totale: 610,00

# Another customer has never had it, and the first one gets his rate again; one that was typed stays.
press Righe
fill Cliente: C00003
keys Return
press Cliente
field Cambio: 1,000000
press Righe
fill Cliente: C00002
keys Return
press Cliente
field Cambio: 1,250000
fill Cambio: 1,1
press Ricalcola
press Righe
fill-cell 1 Quantità: 2
press Cliente
field Cambio: 1,100000
