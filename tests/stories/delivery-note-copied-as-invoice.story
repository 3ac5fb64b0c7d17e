# The copy of a delivery note that is still to be invoiced would invoice other goods: whoever means the same ones reads how.
steps copy
    choose Archivi > Chiudi tutte le finestre
    choose Vendite > Documenti di vendita
    open DT 1
    keys Ctrl+D

today 31/03/2026
begin in counter
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Cliente: C00002
fill Tipo: DT
fill Data: 10/03/2026
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
keys F9 Return Return Escape
see Da fatturare
keys Ctrl+D
fill Tipo: FT
keys F9
row 1: Del DdT 1, da fatturare MAC (10/03/2026)
picture note-copied-as-invoice
keys Return
see Il DdT 1 è ancora da fatturare: lo fa la Fatturazione differita
keys Return
not see Salvato

# Another customer's is of other goods, and so is another delivery note.
fill Cliente: C00001
keys Ctrl+S
see Salvato
do copy
keys Ctrl+S
see Salvato
do copy
fill Tipo: FT
keys Ctrl+S
open Altra merce
see Salvato

choose Archivi > Chiudi tutte le finestre
choose Vendite > Fatturazione differita e stampa in serie
fill Data delle fatture: 31/03/2026
fill Numero da: 1
press Stampa
press Continua
press Avvia
press Crea le fatture
see Fatture create: 1
keys Return
do copy
fill Tipo: FT
keys Ctrl+S
see Salvato
quit
