# Ten crates and a free one come back whole. Who types eleven in a credit note is asked, or the customer would get more than he has paid.
today 10/11/2026
begin in counter
steps returned
    choose Archivi > Chiudi tutte le finestre
    choose Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: NC
    fill Cliente: C00002
    fill-cell 1 Articolo: ZUC
    fill-cell 1 Quantità: #
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: FT
fill Cliente: C00002
fill Data: 10/10/2026
fill-cell 1 Articolo: ZUC
fill-cell 1 Quantità: 20
keys F9 Return Return Escape
see Confermato
keys Ctrl+N
fill Tipo: FT
fill Cliente: C00002
fill-cell 1 Articolo: ZUC
fill-cell 1 Quantità: 10
fill-cell 2 Articolo: ZUC
fill-cell 2 Quantità: 1
fill-cell 2 Sconto: 100
field Totale: 286,00
keys F9 Return Return Escape
see Confermato
do returned: 11
keys Ctrl+S
see dell'ultima vendita restano da accreditare 10 CF a pagamento e 1 CF in omaggio, e qui sono 11 CF a pagamento
picture free-crate-comes-back
keys Return
fill-cell 1 Quantità: 10
fill-cell 2 Articolo: ZUC
fill-cell 2 Quantità: 1
fill-cell 2 Sconto: 100
field Totale: 286,00
keys Ctrl+S
see Salvato

# Some of them, or more than the last sale had, are nobody's question.
do returned: 4
keys Ctrl+S
see Salvato
do returned: 15
keys Ctrl+S
see Salvato

# By a copy of the invoice, too
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
open FT 2
keys Ctrl+D
fill Tipo: NC
fill-cell 2 Sconto:
keys Ctrl+S
see della fattura restano da accreditare 10 CF a pagamento e 1 CF in omaggio, e qui sono 11 CF a pagamento
press Annulla
keys Escape
press Abbandona

# Those of the next sale come back in two parts.
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: FT
fill Cliente: C00002
fill-cell 1 Articolo: ZUC
fill-cell 1 Quantità: 10
fill-cell 2 Articolo: ZUC
fill-cell 2 Quantità: 1
fill-cell 2 Sconto: 100
keys F9 Return Return Escape
see Confermato
do returned: 6
keys Ctrl+S
see Salvato
do returned: 5
keys Ctrl+S
see restano da accreditare 4 CF a pagamento e 1 CF in omaggio, e qui sono 5 CF a pagamento
