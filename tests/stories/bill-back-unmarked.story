# The bank's entry alone tells which of three equal bills came back: the customer is reminded of the last one due.
today 10/06/2026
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
keys Ctrl+S
see Salvato
keys Ctrl+N Ctrl+1
fill Data: 04/06/2026
fill Causale: INSO
fill-cell 1 Conto dare: C00001
fill-cell 1 Conto avere: 14.01.001
cell 1 Dare: 695,40
fill-cell 1 Dare: 707,40
fill-cell 1 Avere: 707,40
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre
choose Contabilità > Scadenzari e partite
pick Prospetto: Solleciti
press Stampa
press Avvia
printed 31/05/2026 | 695,40
printed 31/05/2026 | 12,00
printed Totale | 707,40
