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
do order: 1,2
do order: 1,1
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: FT
fill Cliente: C00002
fill Da ordine n.: 1
cell 1 Prezzo: 200,00
press Cliente
field Cambio: 1,200000
press Righe

# It was the wrong order: the right one has another rate, and a typed expense stays.
press Spese e acconti
fill Trasporto: 50
press Righe
to-cell 1 Articolo
keys Ctrl+E
fill Da ordine n.: 2
cell 1 Prezzo: 200,00
press Spese e acconti
field Caparra: 50,00
field Trasporto: 50,00
fill Trasporto:
press Cliente
field Cambio: 1,100000
keys F9 Return Return
printed Cambio: 1 € = 1,1 USD
keys Escape
close
choose Contabilità > Prima nota
open Hotel Gabbiano
field Totale: 443,64
choose Archivi > Chiudi tutte le finestre

# Beside goods that were agreed at another rate, the person is asked; and told when those leave.
do order: 1,25
do order: 1,1
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: FT
fill Cliente: C00002
fill Da ordine n.: 3
fill Da ordine n.: 4
see Cambio
press Continua
to-cell 1 Articolo
keys Ctrl+E
see Il cambio resta 1,25 (ordine 4: 1,1).
to-cell 1 Articolo
keys Ctrl+E
fill Da ordine n.: 4
cell 1 Prezzo: 200,00
press Cliente
field Cambio: 1,100000
keys Escape
press Abbandona
choose Archivi > Chiudi tutte le finestre

# Goods typed before an order wait for its rate.
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: FT
fill Cliente: C00002
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 4
fill Da ordine n.: 3
cell 1 Prezzo: 28,13
cell 2 Prezzo: 200,00
press Spese e acconti
field Caparra: 50,00
press Cliente
field Cambio: 1,250000
keys Escape
press Abbandona
choose Archivi > Chiudi tutte le finestre

# Another customer by a slip, and back: the agreed rate is there again.
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: FT
fill Cliente: C00002
fill Da ordine n.: 3
fill Cliente: C00003
press Continua
keys Return
fill Cliente: C00002
press Ricalcola
cell 1 Prezzo: 200,00
press Cliente
field Cambio: 1,250000
