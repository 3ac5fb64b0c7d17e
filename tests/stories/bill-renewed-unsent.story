# A bill that came back is written anew for the day of the next one. The bank has that, and nobody has sent the new
# one: its customer is reminded of it.
steps money
    choose Archivi > Chiudi tutte le finestre
    choose Contabilità > Prima nota
    keys Ctrl+N Ctrl+1
    fill Causale: #
steps remind
    choose Archivi > Chiudi tutte le finestre
    choose Contabilità > Scadenzari e partite
    pick Prospetto: Solleciti
    press Stampa
    press Avvia
today 10/03/2026
begin in counter
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Cliente: C00001
fill Pagamento: RB306090
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 9
keys F9 Return Return Escape
see Confermato
choose Archivi > Chiudi tutte le finestre
choose Vendite > Effetti e file RiBa
pick Stampa: File RiBa
fill al: 31/05/2026
file ~/riba.txt
press Stampa
press Avvia
press Segna
do money: GIRE
fill-cell 1 Conto dare: 11.02.001
fill-cell 1 Conto avere: C00001
fill-cell 1 Partita: 261
fill-cell 1 Dare: 2086,20
fill-cell 1 Avere: 2086,20
keys Ctrl+S
see Salvato
quit

today 08/05/2026
start again COUNTER
choose Contabilità > Prima nota
do money: INSO
fill-cell 1 Conto dare: C00001
fill-cell 1 Conto avere: 14.01.001
fill-cell 1 Partita: 261
fill-cell 1 Dare: 695,40
fill-cell 1 Avere: 695,40
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre
choose Vendite > Effetti
open 30/04/2026
press Insoluto
press Segna insoluto
keys Ctrl+D
fill Scadenza: 31/05/2026
keys Ctrl+S
see Salvato
quit

today 01/06/2026
start again COUNTER
choose Contabilità > Prima nota
do remind
printed Totale | 695,40
