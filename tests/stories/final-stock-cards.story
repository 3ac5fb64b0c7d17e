# Stock cards are made definitive while a draft is on file: its day stays open, and so does today. Who prints them is told.
today 12/03/2026
begin in counter
steps note
    choose Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: DT
    fill Data: #
    fill Cliente: C00002
    fill-cell 1 Articolo: MAC
    fill-cell 1 Quantità: 1
steps print cards
    choose Archivi > Chiudi tutte le finestre
    choose Magazzino > Schede degli articoli
    pick Tipo di stampa: Definitiva
    press Stampa
    keys Shift+Ctrl+Return
    press OK
do note: 11/03/2026
keys Ctrl+S Escape
do print cards
see I movimenti fino al 10/03/2026 non si potranno più modificare. I successivi restano aperti finché non confermi o elimini il documento del 11/03/2026 per
picture final-stock-cards
press Rendi definitiva
do print cards
see nessun altro giorno può diventare definitivo
keys Return
choose Archivi > Chiudi tutte le finestre
do note: 12/03/2026
keys F9 Return Return Escape
see Da fatturare
quit

today 13/03/2026
start again
choose Vendite > Documenti di vendita
open 11/03/2026
press Modifica
fill Data: 13/03/2026
keys F9 Return Return Escape
see Da fatturare
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Movimenti di magazzino
keys Ctrl+N
fill Data: 12/03/2026
fill Causale: ACQ
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
keys Ctrl+S
field Data: 12/03/2026
do print cards
see I movimenti fino al 12/03/2026 non si potranno più modificare. Oggi resta aperto.
press Rendi definitiva
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Movimenti di magazzino
keys Ctrl+N
field Data: 13/03/2026
choose Archivi > Chiudi tutte le finestre
do note: 13/03/2026
fill-cell 1 Quantità: 2
keys F9
see Stampa · Documento di trasporto 3
