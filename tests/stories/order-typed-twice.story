# A customer orders by phone, and his mail says it again: who types it a second time is asked. Another quantity, another day and a copy are other orders.
today 31/03/2026
steps order
    keys Ctrl+N
    fill Cliente: C00002
    fill-cell 1 Articolo: MAC
    fill-cell 1 Quantità: #
    fill-cell 2 Articolo: TAZ
    fill-cell 2 Quantità: 3
steps saved
    keys Ctrl+S
    see Salvato
begin in counter
choose Ordini > Ordini clienti
do order: 2
keys F9 Return Escape
see Confermato
do order: 4
do saved
do order: 2
keys Ctrl+S
see Di questo cliente c'è già l'ordine 1, dello stesso giorno e con la stessa merce
picture same-order
keys Return
fill Data: 30/03/2026
do saved
do order: 2
keys Ctrl+S
# The arrow goes where it points: to the button at the left.
keys Left Return
see Salvato
# It has been answered.
keys F9 Return Escape
see Confermato
