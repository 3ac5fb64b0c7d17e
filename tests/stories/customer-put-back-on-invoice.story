# A confirmed invoice got another customer by a slip, and has its own again: the due list, which the slip never reached, still knows whose agent asks for the money.
today 31/03/2026
steps correct the customer
    press Modifica
    keys Ctrl+*
    fill Cliente: #
    keys Ctrl+S
begin in represented
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: FT
fill Cliente: C00006
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 2
keys F9 Return Return Escape
see Confermato
do correct the customer: C00002
see Cambiato solo nel documento: cliente
keys Return
see Salvato
do correct the customer: C00006
see Salvato
choose Archivi > Chiudi tutte le finestre
choose Contabilità > Partite
open Forno Neri
field Agente: A1
quit
