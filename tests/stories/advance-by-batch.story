# Advance invoices are confirmed together, where nobody is asked: the one for the customer's only open order is named there, and comes off its goods. The others are listed.
today 30/04/2026
begin in counter
steps order
    choose Ordini > Ordini clienti
    keys Ctrl+N
    fill Cliente: #
    fill-cell 1 Articolo: MAC
    fill-cell 1 Quantità: 5
    keys F9 Return Escape
    see Confermato
    choose Archivi > Chiudi tutte le finestre
steps advance of
    choose Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: FT
    fill Cliente: #
steps its words
    fill-cell 1 Descrizione: #
    fill-cell 1 Quantità: 1
    fill-cell 1 Prezzo: 285
    fill-cell 1 IVA: 22
    keys Ctrl+S
    see Salvato
    choose Archivi > Chiudi tutte le finestre
do order: C00002
do order: C00001
do advance of: C00002
fill-cell 1 Articolo: #
do its words: Acconto alla conferma
do advance of: C00001
fill-cell 1 Articolo: #
do its words: Acconto alla conferma
# Expenses that were advanced for him are none.
do advance of: C00002
fill-cell 1 Articolo: #
do its words: Rimborso spese anticipate per la pratica
choose Vendite > Fatturazione differita e stampa in serie
pick Lavoro: Stampa in serie
fill Tipo da stampare: FT
press Stampa
press Avvia
press Conferma
see Documenti confermati: 3
see Gabbiano: ordine 1
see 30/04/2026, Bar Aurora
picture advance-by-batch
keys Return
choose Archivi > Chiudi tutte le finestre
choose Ordini > Ordini clienti
open Gabbiano
keys F6 Return
fill Tipo: FT
field Totale: 811,30
keys Escape
press Abbandona
