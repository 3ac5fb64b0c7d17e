# Who has fetched goods with a delivery note pays them by fiscal receipt, with others: it keeps them all, and says what to do with the note.
today 31/03/2026
steps sell
    choose Archivi > Chiudi tutte le finestre
    choose Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: #
    fill Cliente: C00002
    fill-cell 1 Articolo: MAC
    fill-cell 1 Quantità: 1
begin in receipts
choose Vendite > Documenti di vendita
do sell: DT
keys F9 Return Return Escape
see Da fatturare
do sell: RF
fill-cell 2 Articolo: TAZ
fill-cell 2 Quantità: 1
keys Ctrl+S
row 1: Del DdT 1, da fatturare MAC (31/03/2026)
keys Return
see Per dare invece questa ricevuta togli prima la sua merce di là, o elimina il DdT
keys Return
field Totale: 259,25
keys Escape
press Abbandona

choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
press Elimina
press Elimina
do sell: RF
keys F9 Return Return Escape
see Confermato
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Articoli
open MAC
field Giacenza: 5
