# An invoice was issued with the wrong day. Once its entry and then the invoice are corrected, its receipts name the right one to the bank, and go with the invoice where that is deleted.
today 31/03/2026
steps show
    choose Archivi > Chiudi tutte le finestre
    choose #
steps correct the day
    open Bar Aurora
    press Modifica
begin in counter
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Cliente: C00001
fill Data: 10/03/2026
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 2
keys F9 Return Return Escape
see Confermato
do show: Contabilità > Prima nota
do correct the day
fill Data: 20/03/2026
fill Data documento: 20/03/2026
keys Ctrl+S
see Salvato
do show: Vendite > Documenti di vendita
do correct the day
keys Ctrl+*
fill Data: 20/03/2026
keys Ctrl+S
see Salvato
do show: Vendite > Effetti
open 231,80
cell 1 Data: 20/03/2026
do show: Contabilità > Prima nota
press Elimina
press Elimina
do show: Vendite > Documenti di vendita
press Elimina
press Elimina
do show: Vendite > Effetti
rows 0
quit
