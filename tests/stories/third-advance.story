# A job has three advances, and its invoice places for two. The third one is told, with the row that takes it off: the customer would pay it twice.
today 31/03/2026
steps invoice
    choose Archivi > Chiudi tutte le finestre
    choose Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: FT
    fill Cliente: C00002
steps advance
    fill-cell 1 Descrizione: Acconto lavori
    fill-cell 1 Quantità: 1
    fill-cell 1 Prezzo: #
    keys F9
begin in counter
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 5
keys F9 Return Escape
see Confermato
do invoice
fill-cell 1 Articolo: #
do advance: 100
keys Return Return Return Escape
see L'acconto è segnato
do invoice
fill-cell 1 Articolo: #
do advance: 200
keys Return Return Return Escape
see L'acconto è segnato
do invoice
fill-cell 1 Articolo: #
do advance: 50
keys Return Return Escape
see Fattura 3

choose Archivi > Chiudi tutte le finestre
choose Ordini > Ordini clienti
open Gabbiano
keys F6 Return
fill Tipo: FT
field Totale: 793,00
keys F9
see resta da scalare: Fattura 3 del 31/03/2026, 50,00 con IVA 22
keys Return
caret 2 Articolo
fill-cell 2 Articolo: #
fill-cell 2 Descrizione: Acconto fattura 3
fill-cell 2 Quantità: -1
fill-cell 2 Prezzo: 50
field Totale: 732,00
keys F9 Return Return Escape
see Fattura 4
