# The bank had to collect two receipts of July, and its statement isn't entered yet. One of them came back.
steps invoice of
    choose Vendite > Documenti di vendita
    keys Ctrl+N
    fill Cliente: C00001
    fill Pagamento: RB306090
    fill-cell 1 Articolo: MAC
    fill-cell 1 Quantità: #
    keys F9 Return Return Escape
    choose Archivi > Chiudi tutte le finestre
steps remind
    choose Contabilità > Scadenzari e partite
    pick Prospetto: Solleciti
    press Stampa
    press Avvia
today 30/06/2026
begin in counter
do invoice of: 1
do invoice of: 3
choose Vendite > Effetti e file RiBa
pick Stampa: File RiBa
fill al: 31/07/2026
file ~/riba.txt
press Stampa
press Avvia
press Segna
quit

today 04/08/2026
start again COUNTER
do remind
see 31/07/26, Bar Aurora: 77,27
see 31/07/26, Bar Aurora: 231,80
keys Return
see Nessun dato
keys Return
choose Archivi > Chiudi tutte le finestre
choose Vendite > Effetti
open 231,80
press Insoluto
press Segna insoluto
keys Return
choose Archivi > Chiudi tutte le finestre
do remind
not see 231,80
keys Return
printed Totale | 231,80
close
press Stampa
press Avvia
press Sollecita anche questi
printed Totale | 309,07
