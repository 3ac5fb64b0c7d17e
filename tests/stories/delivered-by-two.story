# Two people write down one delivery: whoever types goods that have closed their order the same day is asked, on a delivery note and on a load. The same goods sold twice a day without an order are two sales.
today 31/03/2026
steps show
    choose Archivi > Chiudi tutte le finestre
    choose #
steps note of
    do show: Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: DT
    fill Cliente: C00002
    fill-cell 1 Articolo: MAC
    fill-cell 1 Quantità: #
    keys Ctrl+S
steps load
    do show: Magazzino > Movimenti di magazzino
    keys Ctrl+N
    fill Causale: ACQ
    fill Cliente/fornitore: F00004
    fill-cell 1 Articolo: MAC
    fill-cell 1 Quantità: 3
    keys Ctrl+S
begin in counter
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 2
keys F9 Return Escape
see Confermato
keys F6
press Evadi
fill Tipo: DT
keys F9 Return Return Escape
see Da fatturare
do note of: 2
see La stessa merce è già nel documento DT 1 dello stesso giorno
picture delivered-by-two
keys Escape Escape
press Abbandona
do note of: 1
see Salvato
keys F9 Return Return Escape
do note of: 1
see Salvato

do show: Ordini > Ordini a fornitori
keys Ctrl+N
fill Fornitore: F00004
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 3
fill-cell 1 Prezzo: 90
keys F9 Return Escape
see Confermato
do load
row 1: Ordinata
keys Return
see Salvato
do load
see La stessa merce è già nel movimento
