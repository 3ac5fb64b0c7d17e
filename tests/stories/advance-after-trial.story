# An invoiced advance for ordered goods that go out on trial comes off what the customer keeps, with its VAT and once.
today 31/03/2026
steps show
    choose Archivi > Chiudi tutte le finestre
    choose #
begin in counter
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: FT
fill Cliente: C00002
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 1
fill-cell 1 Prezzo: 200
keys F9 Return Return Escape
see Fattura 1
do show: Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 2
fill-cell 1 Prezzo: 170
press Spese e acconti
fill Prima fattura di acconto/Numero interno: 1
press Righe
keys F9 Return Escape
see Confermato
keys F6
press Evadi
fill Tipo: DT
fill Causale: VIS
keys F9 Return Return Escape
see Confermato
do show: Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: FT
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
keys Ctrl+S
keys Return
see Salvato
field Totale:
keys F9 Return Return Escape
do show: Vendite > Documenti di vendita
open DT
keys Ctrl+D
fill Tipo: FT
fill-cell 1 Quantità: 1
field Totale: 170,80
