# Two desks type the same invoice, or the same delivery note: the second one is asked, once. Who sells the same again at his own desk knows it, and other pieces are another sale.
today 31/03/2026
steps type
    choose Archivi > Chiudi tutte le finestre
    choose Vendite > Documenti di vendita
    keys Ctrl+N
    fill Cliente: #
    fill-cell 1 Articolo: TAZ
    fill-cell 1 Quantità: 2
steps note
    do type: C00001
    fill Tipo: DT
    fill-cell 1 Articolo: MAC
    fill-cell 1 Quantità: 2
begin in counter
open the network
choose Vendite > Documenti di vendita
do type: C00002
at anna
start --client
press È la stessa
choose Vendite > Documenti di vendita
do type: C00002
at server
keys Ctrl+S
see Salvato
at anna
seconds pass 1
keys Ctrl+S
see Di questo cliente c'è già una fattura da confermare, dello stesso giorno e con la stessa merce
picture sale-typed-twice
keys Escape Escape
press Abbandona
at server
keys F9 Return Return Escape
see Confermato
do note
keys F9 Return Return Escape
see Da fatturare
do note
keys Ctrl+S
see Salvato

at anna
seconds pass 1
do note
keys Ctrl+S
see Di questo cliente c'è già il DdT 1
press Salva così
see Salvato
keys F9 Return Return Escape
see Da fatturare
do note
fill-cell 1 Quantità: 3
keys Ctrl+S
see Salvato
