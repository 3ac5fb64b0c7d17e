# Who only writes that the advance is taken off, beside the whole price, is still asked about it.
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
begin in counter
choose Vendite > Documenti di vendita
do invoice
fill-cell 1 Articolo: #
do charge: Acconto sito
keys F9 Return Return Escape
see Confermato
do invoice
fill-cell 1 Articolo: #
do charge: Sito
fill-cell 1 Prezzo: 3000
fill-cell 2 Articolo: #
fill-cell 2 Descrizione: Dedotto acconto
keys Ctrl+S
see L'acconto della fattura 1 del 31/03/2026 è ancora da scalare
press Sì
see Salvat
