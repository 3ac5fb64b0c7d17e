# What a customer keeps of ordered goods that he has on trial has the discount and the transport that were agreed, also when it is typed: who charges the transport again is asked.
today 31/03/2026
steps show
    choose Archivi > Chiudi tutte le finestre
    choose #
steps sell one
    do show: Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: FT
    fill Cliente: C00002
    fill-cell 1 Articolo: MAC
    fill-cell 1 Quantità: 1
    keys Ctrl+S
    row 1: In prova da lui MAC
    keys Return
begin in counter
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 2
fill-cell 1 Prezzo: 170
fill Sconto: 5
press Spese e acconti
fill Trasporto: 30
press Righe
keys F9 Return Escape
see Confermato
keys F6
press Evadi
fill Tipo: DT
fill Causale: VIS
keys F9 Return Return Escape
see Confermato
do sell one
see Salvato
field Merce: 161,50
field Spese: 30,00
do sell one
see sono già in
press Salva così
see Salvato
