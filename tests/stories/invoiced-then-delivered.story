# An invoice has sold the goods, and a note goes with the driver: Norvo asks whether they are the same. Then they leave once and are paid once. Who has notes each week is asked about none.
today 31/03/2026
steps show
    choose Archivi > Chiudi tutte le finestre
    choose #
steps sell
    do show: Vendite > Documenti di vendita
    keys Ctrl+N
    fill Cliente: C00002
    fill Tipo: #
    fill-cell 1 Articolo: MAC
    fill-cell 1 Quantità: 1
begin in counter
choose Vendite > Documenti di vendita
do sell: DT
keys F9 Return Return Escape
see Da fatturare
do sell: DT
keys F9 Return Return Escape
see Da fatturare

do sell: FT
keys Ctrl+S
open Altra merce
see Salvato
keys F9 Return Return Escape
see Confermato
do sell: DT
keys Ctrl+S
rows 2
row 1: Della fattura 1 MAC (31/03/2026)
picture invoiced-then-delivered
keys Return
see Salvato
field Causale:
press Cliente
field Da fatturare: No
keys F9 Return
not see Manca la causale
keys Return Escape
see Confermato
do show: Magazzino > Articoli
open MAC
press Depositi
cell 1 Quantità: 3

# All of it was delivered.
do sell: DT
keys Ctrl+S
row 1: Già nel DdT 3
row 2: Altra merce
open Altra merce
see Salvato

# What comes with it of an order leaves.
do show: Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
keys F9 Return Escape
see Confermato
do sell: FT
keys Ctrl+S
open Altra merce
see Salvato
do show: Vendite > Documenti di vendita
keys Ctrl+N
fill Cliente: C00002
fill Tipo: DT
fill Da ordine n.: 1
fill-cell 2 Articolo: MAC
fill-cell 2 Quantità: 1
keys Ctrl+S
row 1: Di una bozza di fattura MAC (31/03/2026)
keys Return
see Di una bozza di fattura: 1 MAC. Norvo ne fa un documento a parte, da confermare.
keys Return
see Salvato
field Causale: VEN
do show: Magazzino > Articoli
open MAC
press Depositi
cell 1 Quantità:
