# An advance was paid for an order whose goods he has on trial. It waits for them: another sale doesn't ask for it.
today 31/03/2026
steps show
    choose Archivi > Chiudi tutte le finestre
    choose #
steps new
    do show: Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: #
    fill Cliente: C00002
begin in counter
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 2
fill-cell 1 Prezzo: 100
keys F9 Return Escape
see Confermato
do new: FT
fill-cell 1 Articolo: #
fill-cell 1 Descrizione: Acconto
fill-cell 1 Quantità: 1
fill-cell 1 Prezzo: 150
fill-cell 1 IVA: 22
keys F9 Return Return Return Escape
see L'acconto è segnato nell'ordine 1
do show: Ordini > Ordini clienti
open Gabbiano
keys F6
press Evadi
fill Tipo: DT
fill Causale: VIS
keys F9 Return Return Escape
not see Da confermare
do show: Ordini > Ordini clienti
row 2: Evaso
do new: FT
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 30
keys Ctrl+S
see Salvato

do new: FT
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 2
keys Ctrl+S
open In prova da lui
see Salvato
field Totale: 61,00
