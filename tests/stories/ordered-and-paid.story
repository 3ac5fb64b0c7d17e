# Cups are ordered, paid by an invoice and fetched weeks later, in parts. The invoice closes the order and owes them from then on: whoever hands them out is asked nothing twice, and they are charged once.
today 07/09/2026
steps show
    choose Archivi > Chiudi tutte le finestre
    choose #
steps sell
    do show: Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: #
    fill Cliente: C00002
steps cups
    do show: Magazzino > Articoli
    open TAZ
    field Impegnato: #
steps order
    do show: Ordini > Ordini clienti
    keys Ctrl+N
    fill Cliente: C00002
    fill-cell 1 Articolo: TAZ
    fill-cell 1 Quantità: #
    keys F9 Return Escape
begin in counter
choose Magazzino > Articoli
do order: 5
do cups: 55

# The question names the order, as for any invoice.
do sell: FT
fill Causale: RIT
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 5
keys Ctrl+S
row 1: Ordinata, da consegnare
keys Return
see Salvat
field Impegnato: 55
keys F9 Return Return Escape
do cups: 55
do show: Ordini > Ordini clienti
see Evaso
open Gabbiano
press Situazione
printed 1 | TAZ | Tazzine | 07/09/2026 | Fatt. 1, da ritirare | CF | 5,00
keys Escape

# Four are fetched: only the invoice has them.
steps day
    quit
    today #
    start again COUNTER
    choose Magazzino > Articoli
do day: 12/10/2026
do sell: DT
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 4
keys Ctrl+S
row 1: Della fattura 1, da ritirare 5 TAZ
row 2: Altra merce
keys Return
see Salvato
keys F9 Return Return Escape
do cups: 51

# Taken from its number, with the causal of the invoice and not of the order. A part leaves the rest to be delivered, and an invoice that is deleted leaves all of it.
do order: 8
do cups: 59
do sell: FT
fill Causale: RIT
fill Da ordine n.: 2
field Causale: RIT
fill-cell 1 Quantità: 6
keys Ctrl+S
see Salvat
do cups: 59
do show: Ordini > Ordini clienti
see Evaso in parte
do show: Vendite > Documenti di vendita
open Da confermare
press Modifica
fill-cell 1 Quantità: 8
keys Ctrl+S
see Salvato
do cups: 59
do show: Ordini > Ordini clienti
not see Evaso in parte
do show: Vendite > Documenti di vendita
open Da confermare
close
press Elimina
press Elimina
do cups: 59

# Another customer pays what this one has ordered.
do order: 3
do sell: FT
fill Causale: RIT
fill Da ordine n.: 3
fill Cliente: C00001
see L'ordine è di un altro cliente
press Continua
keys Ctrl+S
see Salvat
do show: Ordini > Ordini clienti
open 82,35
press Situazione
printed 1 | TAZ | Tazzine | 12/10/2026 | Bozza | CF | 3,00
