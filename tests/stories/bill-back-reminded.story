# A bill that came back is due on its own day, and its customer is reminded of it though he has paid the others.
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
choose Archivi > Chiudi tutte le finestre

choose Contabilità > Scadenzari e partite
pick Prospetto: Solleciti
press Stampa
press Avvia
printed 30/04/2026 | 695,40
printed 30/04/2026 | Spese della banca per l'insoluto | 12,00
printed Totale | 707,40
close
pick Prospetto: Scadenzario clienti
press Stampa
press Avvia
printed Totale generale | 707,40 | 0,00 | 707,40
close
pick Prospetto: Estratto conto clienti
pick Estratti conto con il riepilogo delle scadenze: Sì
press Stampa
press Avvia
printed 707,40 | 0,00 | 0,00 | 0,00
close
quit

today 04/07/2026
start again COUNTER
choose Vendite > Effetti
open 31/05/2026
press Pagato
press Segna pagato
close
open 30/06/2026
press Pagato
press Segna pagato
choose Archivi > Chiudi tutte le finestre
choose Contabilità > Scadenzari e partite
pick Prospetto: Solleciti
press Stampa
press Avvia
printed Totale | 707,40
quit
