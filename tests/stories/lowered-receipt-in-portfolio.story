# A credit note has lowered a receipt, which was carried to the portfolio. What is left of its invoice isn't the bank's: a reminder sets the note off there, and nowhere else.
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
begin in counter
do sell: FT
fill Pagamento: RB30FM
do pieces: 2
do sell: NC
do pieces: 1
choose Vendite > Effetti
open 463,60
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
choose Contabilità > Prima nota
keys Ctrl+N Ctrl+1
fill Causale: GIRE
fill-cell 1 Conto dare: 11.02.001
fill-cell 1 Conto avere: C00001
fill-cell 1 Partita: 261
fill-cell 1 Dare: 231,80
fill-cell 1 Avere: 231,80
keys Ctrl+S
see Salvato
do close
do sell: FT
fill Pagamento: BB30
do pieces: 3
quit

today 20/06/2026
start again COUNTER
choose Contabilità > Scadenzari e partite
pick Prospetto: Solleciti
press Stampa
press Avvia
printed Totale | 695,40
