# "Put that on it, too": what is added to a saved document is asked about like what was typed at first, and what it had isn't asked again.
today 31/03/2026
steps show
    choose Archivi > Chiudi tutte le finestre
    choose #
steps sell
    do show: Vendite > Documenti di vendita
    keys Ctrl+N
    fill Cliente: C00002
    fill Tipo: #
    fill-cell 1 Articolo: TAZ
    fill-cell 1 Quantità: 1
steps add
    press Modifica
    press Righe
    fill-cell 2 Articolo: MAC
    fill-cell 2 Quantità: 1
    keys Ctrl+S
begin in counter
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
fill-cell 1 Prezzo: 170
keys F9 Return Escape
see Confermato

# To a confirmed note
do sell: DT
keys F9 Return Return Escape
see Da fatturare
do add
rows 2
row 1: Ordinata Ordine 1 del 31/03/2026: MAC
keys Return
see Salvato
cell 2 Prezzo: 170,00
do show: Ordini > Ordini clienti
row 2: Evaso
do show: Vendite > Documenti di vendita
open Da fatturare
press Modifica
press Righe
fill-cell 1 Quantità: 2
keys Ctrl+S
see Salvato

# To a draft, while he has one on trial
do show: Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: DT
fill Cliente: C00002
fill Causale: VIS
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
keys F9 Return Return Escape
see Confermato
do sell: DT
keys Ctrl+S
see Salvato
do add
row 1: In prova da lui MAC, nel deposito 05
open Altra merce
see Salvato
press Modifica
fill-cell 1 Quantità: 2
keys Ctrl+S
see Salvato
