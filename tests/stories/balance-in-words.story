# The balance of a job says in words that the advance is taken off. It is no advance itself, and the next sale is asked about neither.
today 31/03/2026
steps invoice
    choose Archivi > Chiudi tutte le finestre
    choose Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: FT
    fill Cliente: C00002
steps charge
    fill-cell 1 Descrizione: #
    fill-cell 1 Quantità: 1
    fill-cell 1 Prezzo: 1000
    keys F9 Return Return Escape
    see Confermato
begin in counter
choose Vendite > Documenti di vendita
do invoice
fill-cell 1 Articolo: #
do charge: Acconto sito, saldo alla consegna
do invoice
fill-cell 1 Articolo: #
do charge: Saldo sito, dedotto acconto
do invoice
fill-cell 1 Articolo: #
fill-cell 1 Descrizione: Assistenza annuale
fill-cell 1 Quantità: 1
fill-cell 1 Prezzo: 3000
keys Ctrl+S
see Salvat
