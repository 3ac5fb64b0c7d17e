# A credit note has lowered the first of two receipts. Once that is marked as paid, its money is entered as the bank has brought it.
today 10/03/2026
steps close
    choose Archivi > Chiudi tutte le finestre
steps sell
    choose Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: #
    fill Cliente: C00001
    fill Pagamento: RB3060
    fill-cell 1 Articolo: MAC
steps pieces
    fill-cell 1 Quantità: #
    keys F9 Return Return Escape
    see Confermato
    do close
steps collect
    choose Contabilità > Prima nota
    keys Ctrl+N Ctrl+1
    fill Causale: INC
    fill-cell 1 Conto avere: C00001
    fill-cell 1 Partita: 261
begin in counter
do sell: FT
do pieces: 4
do sell: NC
do pieces: 1
choose Vendite > Effetti
open 30/04/2026
press Modifica
fill-cell 1 Rata: 231,80
keys Ctrl+S
see Salvato
do close
choose Vendite > Effetti e file RiBa
pick Stampa: File RiBa
file ~/riba.txt
press Stampa
press Avvia
press Segna
do close
quit

today 04/05/2026
start again COUNTER
do collect
cell 1 Dare: 231,80
keys Escape
press Abbandona
do close
choose Vendite > Effetti
open 231,80
press Pagato
press Segna pagato
do close
do collect
cell 1 Dare: 231,80
