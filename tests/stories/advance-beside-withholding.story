# A consultant's customers hold back tax, and his invoices say so in words. An advance comes off all the same, and no invoice is one for them.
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
steps withhold
    fill-cell 2 Descrizione: Ritenuta d'acconto 20%
    fill-cell 2 Quantità: -1
    fill-cell 2 Prezzo: 200
    fill-cell 2 IVA: N1
begin in counter
choose Vendite > Documenti di vendita
do invoice
fill-cell 1 Articolo: #
do charge: Perizia
fill-cell 2 Articolo: #
fill-cell 2 Descrizione: Soggetta a ritenuta d'acconto
keys F9 Return Return Escape
see Confermato
do invoice
fill-cell 1 Articolo: #
do charge: Acconto progetto
fill-cell 2 Articolo: #
do withhold
keys F9 Return Return Escape
see Confermato
do invoice
fill-cell 1 Articolo: #
do charge: Progetto
fill-cell 1 Prezzo: 5000
fill-cell 2 Articolo: #
do withhold
keys Ctrl+S
see L'acconto della fattura 2 del 31/03/2026 è ancora da scalare
press Sì
see Salvat
field Totale: 4.680,00
