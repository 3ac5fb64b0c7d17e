# An order to a supplier is typed, and in the afternoon once more: who does so is asked, or the goods come twice. Another quantity and a copy are other orders.
today 31/03/2026
steps order
    keys Ctrl+N
    fill Fornitore: F00004
    fill-cell 1 Articolo: MAC
    fill-cell 1 Quantità: #
    fill-cell 1 Prezzo: 80
begin in counter
choose Ordini > Ordini a fornitori
do order: 2
keys F9 Return Escape
see Confermato
do order: 4
keys Ctrl+S
see Salvato
do order: 2
keys Ctrl+S
see Per questo fornitore c'è già l'ordine 1, dello stesso giorno e con la stessa merce
keys Return Escape
press Abbandona
keys Home Return Ctrl+D Ctrl+S
see Salvato
