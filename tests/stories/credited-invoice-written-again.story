# An invoice that was wrong is credited whole and written again as its copy: the advance that it had deducted is free since,
# and comes off again.
today 20/03/2026
steps issue
    keys F9 Return Return Escape
    not see Conferma e stampa
steps copy
    choose Archivi > Chiudi tutte le finestre
    choose Vendite > Documenti di vendita
    open #
    keys Ctrl+D
begin in counter
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: FT
fill Cliente: C00001
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 1
fill-cell 1 Prezzo: 100
keys Ctrl+S
open Altra merce
do issue
choose Archivi > Chiudi tutte le finestre
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00001
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 2
press Spese e acconti
fill Prima fattura di acconto/Numero interno: 1
keys F9 Return Escape
keys F6
press Evadi
fill Tipo: FT
field Totale: 341,60
do issue
# While it stands, its copy sells other goods.
do copy: 341,60
field Totale: 463,60
fill Tipo: NC
field Totale: 341,60
do issue
keys Ctrl+D
fill Tipo: FT
field Totale: 341,60
keys Escape
press Abbandona
do copy: FT 2
field Totale: 341,60
# What he has paid isn't another customer's.
fill Cliente: C00002
field Totale: 463,60
fill Cliente: C00001
field Totale: 341,60
fill Pagamento: BB30
do issue
do copy: FT 2
field Totale: 463,60
choose Archivi > Chiudi tutte le finestre
press Abbandona

# A part that was typed comes off again as that part.
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: FT
fill Cliente: C00002
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 1
fill-cell 1 Prezzo: 1000
do issue
keys Ctrl+N
fill Tipo: FT
fill Cliente: C00002
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 1
fill-cell 1 Prezzo: 800
press Spese e acconti
fill Prima fattura di acconto/Numero interno: 5
fill Prima fattura di acconto/Imponibile: 250
press Righe
field Totale: 671,00
do issue
keys Ctrl+D
fill Tipo: NC
do issue
do copy: FT 5
field Totale: 671,00
fill-cell 1 Prezzo: 900
field Totale: 793,00
