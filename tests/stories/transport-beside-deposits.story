# The deposit on crates is worth more than what is in them. Their transport bears the VAT of the goods all the same.
today 20/03/2026
begin in counter
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Cliente: C00002
fill Tipo: FT
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 2
to-cell 2 Articolo
type #
keys Return
type Cauzione casse
keys Return
fill-cell 2 Quantità: 10
fill-cell 2 Prezzo: 6
fill-cell 2 IVA: N1
press Spese e acconti
fill Trasporto: 10
press Righe
field Totale: 127,10
keys F9 Return Return
printed IVA 22% | 55,00 | 12,10
printed Escluso art. 15 | 60,00 | 0,00
