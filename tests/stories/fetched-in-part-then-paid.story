# Four are ordered with a deposit, and one has left by delivery note. Who then invoices some that stay here is asked about that note: it keeps its invoice, and the order its pieces and the rest of the deposit.
today 31/03/2026
steps show
    choose Archivi > Chiudi tutte le finestre
    choose #
steps new
    do show: Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: #
    fill Cliente: C00002
steps deliver
    do show: Ordini > Ordini clienti
    open Gabbiano
    keys F6
    press Evadi
    fill Tipo: DT
steps order
    do show: Ordini > Ordini clienti
    keys Ctrl+N
    fill Cliente: C00002
    fill-cell 1 Articolo: MAC
    fill-cell 1 Quantità: 4
    fill-cell 1 Prezzo: 170
    press Spese e acconti
    fill Caparra: #
    keys F9 Return Escape
    see Confermato
    do deliver
begin in counter
choose Ordini > Ordini clienti
do order: 600
fill-cell 1 Quantità: 1
keys F9 Return Return Escape
see Da fatturare
do new: FT
fill Causale: RIT
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 2
keys Ctrl+S
open Del DdT 1, da fatturare
see Ciò che è nel DdT 1 avrà la sua fattura dalla Fatturazione differita
keys Return
open Ordinata
see Salvato
field Totale: 207,40
cell 1 Quantità: 1
cell 1 Prezzo: 170,00
not see 190,00
press Spese e acconti
field Caparra: 207,40
do deliver
cell 1 Quantità: 2
press Spese e acconti
field Caparra: 185,20
