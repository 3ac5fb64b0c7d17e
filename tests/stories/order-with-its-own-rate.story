# Dollars have no rate but the one agreed in an order, and its invoice begins with the customer.
today 31/03/2026
begin in counter
choose Archivi > Clienti e fornitori
open Hotel Gabbiano
press Modifica
press Condizioni
fill Valuta: US
keys Ctrl+S
choose Archivi > Chiudi tutte le finestre
steps order
    choose Ordini > Ordini clienti
    keys Ctrl+N
    fill Cliente: C00002
    fill-cell 1 Articolo: MAC
    fill-cell 1 Quantità: 2
    fill-cell 1 Prezzo: 200
    press Cliente
    fill Cambio: #
    press Spese e acconti
    fill Caparra: 50
    press Righe
    cell 1 Prezzo: 200,00
    keys F9 Return Escape
    see Confermato
    keys Escape
    close
do order: 1,25
do order: 1,1
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: FT
fill Cliente: C00002
fill Da ordine n.: 1
cell 1 Prezzo: 200,00
steps rate
    press Cliente
    field Cambio: #
    press Righe
do rate: 1,250000

# It was the wrong order: the right one has another rate, and a typed expense stays.
press Spese e acconti
fill Trasporto: 50
press Righe
to-cell 1 Articolo
keys Ctrl+E
fill Da ordine n.: 2
do rate: 1,100000
press Spese e acconti
field Trasporto: 50,00
fill Trasporto:
press Righe

# Beside the other one it keeps its rate until that one's goods go, and sugar follows its price in euro.
to-cell 1 Articolo
keys Ctrl+E
fill Da ordine n.: 1
fill Da ordine n.: 2
fill-cell 3 Articolo: ZUC
fill-cell 3 Quantità: 1
cell 3 Prezzo: 32,50
do rate: 1,250000
fill-cell 1 Articolo: TAZ
cell 3 Prezzo: 28,60
press Spese e acconti
field Caparra: 50,00
do rate: 1,100000
fill-cell 1 Articolo: MAC
see ha di nuovo la sua merce qui
cell 3 Prezzo: 32,50
do rate: 1,250000
to-cell 1 Articolo
keys Ctrl+E
cell 1 Prezzo: 200,00

# One that somebody types stays.
press Cliente
fill Cambio: 1,2
press Lascia così
press Righe
to-cell 1 Articolo
keys Ctrl+E
to-cell 1 Articolo
keys Ctrl+E
fill Da ordine n.: 1
do rate: 1,200000
to-cell 1 Articolo
keys Ctrl+E
press Cliente
fill Cambio: 1,25
press Righe
fill Da ordine n.: 2
do rate: 1,100000
keys F9 Return Return
printed Cambio: 1 € = 1,1 USD
keys Escape
close
choose Contabilità > Prima nota
open Hotel Gabbiano
field Totale: 443,64
