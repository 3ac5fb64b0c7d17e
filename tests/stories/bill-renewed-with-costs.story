# A bill came back with the bank's costs. Part of it is paid at once, a new bill asks for the rest and the costs,
# on the day of the next instalment: while the bank collects both, nothing is left to be reminded of.
steps send up to
    choose Vendite > Effetti e file RiBa
    pick Stampa: File RiBa
    fill al: #
    file ~/riba.txt
    press Stampa
    press Avvia
    press Segna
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
do send up to: 31/05/2026
quit

today 08/05/2026
start again COUNTER
choose Contabilità > Prima nota
do money: INC
fill Data: 02/05/2026
fill-cell 1 Conto avere: C00001
fill-cell 1 Dare: 695,40
fill-cell 1 Avere: 695,40
keys Ctrl+S
see Salvato
do money: INSO
fill-cell 1 Conto dare: C00001
fill-cell 1 Dare: 707,40
fill-cell 1 Avere: 707,40
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre
choose Vendite > Effetti
open 30/04/2026
press Insoluto
press Segna insoluto
do remind
printed 30/04/2026 | 695,40
printed Totale | 707,40
do money: INC
fill-cell 1 Conto avere: C00001
fill-cell 1 Dare: 357,40
fill-cell 1 Avere: 357,40
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre
choose Vendite > Effetti
open 30/04/2026
keys Ctrl+D
fill Scadenza: 31/05/2026
fill-cell 1 Rata: 350,00
keys Ctrl+S
see Salvato
do remind
see Nessun dato
keys Return
choose Archivi > Chiudi tutte le finestre
do send up to: 31/05/2026
quit

today 31/05/2026
start again COUNTER
choose Contabilità > Prima nota
do remind
see Nessun dato
keys Return
quit

today 01/06/2026
start again COUNTER
choose Contabilità > Prima nota
do remind
see 31/05/26, Bar Aurora: 695,40
see 31/05/26, Bar Aurora: 350,00
press Sollecita anche questi
printed Totale | 1.045,40
picture renewed
