# Two of four ordered pieces have left by delivery note. The order gives the other two to an invoice, where the clerk types 4: are they those of the note? Else the month's invoices charge them again.
today 31/03/2026
steps show
    choose Archivi > Chiudi tutte le finestre
    choose #
steps deliver
    do show: Ordini > Ordini clienti
    open #
    keys F6
    press Evadi
steps order for
    do show: Ordini > Ordini clienti
    keys Ctrl+N
    fill Cliente: #
    fill-cell 1 Articolo: MAC
    fill-cell 1 Quantità: 4
    press Spese e acconti
    fill Caparra: 600
    keys F9 Return Escape
    see Confermato
steps note
    fill Tipo: DT
    fill-cell 1 Quantità: 2
    keys F9 Return Return Escape
    see Da fatturare
steps raise
    fill-cell 1 Quantità: 4
    keys Ctrl+S
begin in counter
choose Ordini > Ordini clienti
do order for: C00002
do deliver: Gabbiano
do note
do deliver: Gabbiano
fill Tipo: FT
do raise
open Del DdT 1, da fatturare
see Ciò che è nel DdT 1 avrà la sua fattura dalla Fatturazione differita
keys Return
see Salvato
cell 1 Quantità: 2
field Totale: 463,60
press Spese e acconti
field Caparra: 136,40

# They are others: the customer wanted more than he had ordered.
press Righe
press Modifica
do raise
open Altra merce
see Salvato
cell 1 Quantità: 4
keys Ctrl+S
keys F9 Return Return Escape
see Confermato

# What stays here is asked about, too.
do order for: C00001
do deliver: OC 2 Bar Aurora
do note
do deliver: OC 2 Bar Aurora
fill Tipo: FT
fill Causale: RIT
do raise
open Del DdT 2, da fatturare
keys Return
see Salvato
cell 1 Quantità: 2
