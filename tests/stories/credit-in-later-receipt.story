# What came back has lowered the next receipt, which the bank has already. Who is reminded of an earlier one owes all of it.
today 10/03/2026
steps close
    choose Archivi > Chiudi tutte le finestre
steps sell
    choose Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: #
    fill Cliente: C00001
    fill-cell 1 Articolo: MAC
steps pieces
    fill-cell 1 Quantità: #
    keys F9 Return Return Escape
    see Confermato
    do close
steps send
    choose Vendite > Effetti e file RiBa
    pick Stampa: File RiBa
    file ~/riba.txt
    press Stampa
    press Avvia
    press Segna
    do close
steps remind
    choose Contabilità > Scadenzari e partite
    pick Prospetto: Solleciti
    press Stampa
    press Avvia
begin in counter
do sell: FT
fill Pagamento: RB30FM
do pieces: 2
do send
do sell: NC
do pieces: 1
do sell: FT
fill Pagamento: RB60FM
do pieces: 3
choose Vendite > Effetti
open 695,40
press Modifica
fill-cell 1 Rata: 463,60
keys Ctrl+S
see Salvato
do close
do send
quit

today 05/05/2026
start again COUNTER
choose Vendite > Effetti
open 30/04/2026
press Insoluto
press Segna insoluto
keys Return
do close
do remind
printed Totale | 463,60
