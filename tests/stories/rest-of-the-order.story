# An order gives what is still open of it. Norvo asks about the others again: they may be on a delivery note that waits for its invoice, or paid.
today 31/03/2026
steps show
    choose Archivi > Chiudi tutte le finestre
    choose #
steps order
    do show: Ordini > Ordini clienti
    keys Ctrl+N
    fill Cliente: C00002
    fill-cell 1 Articolo: MAC
    fill-cell 1 Quantità: #
    fill-cell 1 Prezzo: 170
    keys F9 Return Escape
    see Confermato
steps type
    do show: Vendite > Documenti di vendita
    keys Ctrl+N
    fill Cliente: C00002
    fill Tipo: #
    fill-cell 1 Articolo: MAC
begin in counter
choose Magazzino > Articoli

# Five are ordered, three delivered, and all five invoiced.
do order: 5
do type: DT
fill-cell 1 Quantità: 3
keys Ctrl+S
row 1: Ordinata
keys Return
see Salvato
keys F9 Return Return Escape
see Da fatturare
do type: FT
fill-cell 1 Quantità: 5
keys Ctrl+S
open Ordinata, da consegnare
row 1: Del DdT 1, da fatturare
keys Return
see Ciò che è nel DdT 1 avrà la sua fattura dalla Fatturazione differita
keys Return
see Salvato
cell 1 Quantità: 2
cell 1 Prezzo: 170,00
not see 190,00
do show: Ordini > Ordini clienti
row 2: Evaso

# Three of five are paid, and all five fetched.
do order: 5
do show: Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: FT
fill Cliente: C00002
fill Causale: RIT
fill Da ordine n.: 2
fill-cell 1 Quantità: 3
keys F9 Return Return Escape
see Da ritirare
do type: DT
fill-cell 1 Quantità: 5
keys Ctrl+S
open Ordinata, da consegnare
see Della fattura 1, da ritirare
keys Return
see Della fattura 1, da ritirare: 3 MAC. Norvo ne fa un documento a parte, da confermare. Qui resta: 2 MAC.
keys Return
see Salvato
