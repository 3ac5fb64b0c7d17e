# A receipt came back, and the bank has collected the next one of the same amount: its money isn't for the first,
# whose customer is reminded.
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
quit

today 08/05/2026
start again COUNTER
choose Contabilità > Prima nota
choose Archivi > Chiudi tutte le finestre
choose Vendite > Effetti
open 30/04/2026
press Insoluto
press Segna insoluto
keys Return
quit

today 01/06/2026
start again COUNTER
choose Contabilità > Prima nota
choose Archivi > Chiudi tutte le finestre
choose Vendite > Effetti
open 31/05/2026
press Pagato
press Segna pagato
do money: INC
fill Data: 01/06/2026
fill-cell 1 Conto dare: 14.01.001
fill-cell 1 Conto avere: C00001
fill-cell 1 Partita: 261
fill-cell 1 Dare: 695,40
fill-cell 1 Avere: 695,40
keys Ctrl+S
see Salvato
do remind
printed 30/04/2026 | 695,40
printed Totale | 695,40
