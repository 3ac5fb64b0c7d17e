# A buying group pays for what its member has ordered. The delivery note that is typed for the group, with the member as destination, delivers his order, at its price: nobody asked, and it was delivered once more.
today 05/10/2026
steps note
    choose Archivi > Chiudi tutte le finestre
    choose Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: DT
    fill Cliente: C00002
    press Destinazione e trasporto
    fill Destinazione: C00003
    press Righe
    fill-cell 1 Articolo: TAZ
steps order
    choose Archivi > Chiudi tutte le finestre
    choose Ordini > Ordini clienti
    keys Ctrl+N
    fill Cliente: #
    fill-cell 1 Articolo: TAZ
    fill-cell 1 Quantità: 12
begin in counter
choose Magazzino > Articoli
do order: C00003
fill-cell 1 Prezzo: 20
keys F9 Return Escape
see Confermato
do note
fill-cell 1 Quantità: 5
keys Ctrl+S
row 1: Ordinata, da consegnare Ordine 1
keys Return
see Salvat
cell 1 Prezzo: 20,00
field Pagamento: BB
keys F9 Return Return Escape
see Da fatturare

# What he brings back was sold to him, though the group pays.
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: NC
fill Cliente: C00003
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 2
cell 1 Prezzo: 20,00
see ultimo prezzo 20,00
keys Escape
press Abbandona

# The group has ordered, too
do order: C00002
keys F9 Return Escape
see Confermato
do note
fill-cell 1 Quantità: 7
keys Ctrl+S
row 1: Ordinata, da consegnare Ordine 1
row 2: Ordinata, da consegnare Ordine 2
keys Return
see Salvat
keys F9 Return Return Escape
choose Archivi > Chiudi tutte le finestre
choose Ordini > Ordini clienti
open 1
see Evaso

# From his order, the group as customer gets the goods as well, and whoever types it reads so
do order: C00003
keys F9 Return Escape
see Confermato
keys F6 Return
fill Cliente: C00002
see L'ordine è di un altro cliente
press Continua
see Destinazione.
