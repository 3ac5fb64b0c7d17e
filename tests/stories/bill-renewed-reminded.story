# A bill that came back is written anew for a later day: until then only the bank's charge is asked for.
today 10/05/2026
begin in counter
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Cliente: C00001
fill Data: 10/03/2026
fill Pagamento: RB306090
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 9
keys F9 Return
keys Return
keys Escape Escape
choose Archivi > Chiudi tutte le finestre
choose Contabilità > Prima nota
keys Ctrl+N Ctrl+1
fill Data: 20/03/2026
fill Causale: GIRE
fill-cell 1 Conto dare: 11.02.001
fill-cell 1 Conto avere: C00001
fill-cell 1 Partita: 261
fill-cell 1 Dare: 2086,20
fill-cell 1 Avere: 2086,20
keys Ctrl+S
see Salvato
close
keys Ctrl+N Ctrl+1
fill Data: 04/05/2026
fill Causale: INSO
fill-cell 1 Conto dare: C00001
fill-cell 1 Conto avere: 14.01.001
fill-cell 1 Partita: 261
fill-cell 1 Dare: 707,40
fill-cell 1 Avere: 707,40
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
choose Archivi > Chiudi tutte le finestre

# it is put off once more, and the instalment of that day isn't
choose Vendite > Effetti
open 30/04/2026
press Successivo
press Successivo
press Successivo
press Modifica
fill Scadenza: 15/07/2026
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre
choose Contabilità > Partite
open Bar Aurora
cell 2 Scadenza: 31/05/2026
choose Archivi > Chiudi tutte le finestre

steps reminder
    choose Contabilità > Scadenzari e partite
    pick Prospetto: Solleciti
    press Stampa
    press Avvia
do reminder
printed Totale | 12,00
not printed 30/04/2026 | 695,40
quit
today 16/07/2026
start again COUNTER
do reminder
printed 15/07/2026 | 695,40
