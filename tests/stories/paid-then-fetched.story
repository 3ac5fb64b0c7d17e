# A bar buys a box on Thursday, by invoice, and another one on Tuesday, by delivery note. Whoever types on with Return sells the second one, too.
today 26/03/2026
steps show
    choose Archivi > Chiudi tutte le finestre
    choose #
steps sell
    do show: Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: #
    fill Cliente: C00002
    fill-cell 1 Articolo: TAZ
steps day
    quit
    today #
    start again COUNTER
    choose Magazzino > Articoli
begin in counter
choose Magazzino > Articoli
do sell: FT
fill-cell 1 Quantità: 1
keys F9 Return Return Escape
see Confermato
do day: 31/03/2026
do sell: DT
fill-cell 1 Quantità: 1
keys Ctrl+S
row 1: Altra merce, dal magazzino
row 2: Della fattura 1 TAZ (26/03/2026)
keys Return
see Salvato
press Cliente
field Da fatturare: Sì
do show: Magazzino > Articoli
open TAZ
press Depositi
cell 1 Quantità: 68

# Having said so, nobody is asked with the next one.
do sell: DT
fill-cell 1 Quantità: 1
keys Ctrl+S
see Salvato
keys Escape Delete
press Elimina

# Ten boxes are paid and fetched in parts: the question names their invoice first, until all are fetched. What is beyond it leaves the shelf with a note of its own.
do sell: FT
fill-cell 1 Quantità: 10
keys Ctrl+S
open Altra merce
see Salvato
keys F9 Return Return Escape
see Confermato
do sell: DT
fill-cell 1 Quantità: 4
keys Ctrl+S
row 1: Della fattura 2 TAZ (31/03/2026)
keys Return
see Salvato
field Causale:
do day: 27/04/2026
do sell: DT
fill-cell 1 Quantità: 8
fill-cell 2 Articolo: MAC
fill-cell 2 Quantità: 1
keys Ctrl+S
row 1: Della fattura 2 TAZ (31/03/2026)
keys Return
see Della fattura 2: 6 TAZ. Norvo ne fa un documento a parte, da confermare.
keys Return
see Salvato
cell 1 Quantità: 2
field Causale: VEN
do show: Magazzino > Articoli
open TAZ
press Depositi
cell 1 Quantità: 56
do sell: DT
fill-cell 1 Quantità: 1
keys Ctrl+S
see Salvato

# A note is corrected: what its invoice doesn't have is sold.
do sell: FT
fill-cell 1 Quantità: 5
keys Ctrl+S
open Altra merce
see Salvato
do sell: DT
fill-cell 1 Quantità: 5
keys Ctrl+S
row 1: Di una bozza di fattura TAZ (27/04/2026)
keys Return
see Salvato
keys F9 Return Return Escape
see Confermato
press Modifica
fill-cell 1 Quantità: 7
keys Ctrl+S
see Oltre la fattura: 2 TAZ. Norvo ne fa un documento a parte, da confermare.
keys Return
see Salvato
cell 1 Quantità: 5
do show: Magazzino > Articoli
open TAZ
press Depositi
cell 1 Quantità: 48

# So is all of it once the invoice is deleted.
do show: Vendite > Documenti di vendita
open 27/04/2026 FT
close
press Elimina
press Elimina
open Da fatturare
field Causale: VEN
press Cliente
field Da fatturare: Sì
do show: Magazzino > Articoli
open TAZ
press Depositi
cell 1 Quantità: 48

# Who buys on by delivery note is asked once about an invoice, and again only where he takes all that it has.
do sell: FT
fill-cell 1 Quantità: 9
keys Ctrl+S
open Altra merce
see Salvato
do sell: DT
fill-cell 1 Quantità: 2
keys Ctrl+S
open Altra merce
see Salvato
do sell: DT
fill-cell 1 Quantità: 2
keys Ctrl+S
see Salvato
do sell: DT
fill-cell 1 Quantità: 9
keys Ctrl+S
row 1: Di una bozza di fattura TAZ
