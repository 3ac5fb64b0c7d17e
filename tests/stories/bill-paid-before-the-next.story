# The first instalment's bill was paid, the second one has no bill yet: the customer is reminded of the second.
today 20/06/2026
begin in emilia
choose Contabilità > Prima nota
keys Ctrl+N Ctrl+2
fill Data: 31/03/2026
fill Causale: FV
fill Cliente/fornitore: C00001
fill Documento n.: 1
fill-cell 1 Conto: 40.01.001
fill-cell 1 Imponibile: 1000
fill-cell 1 Aliquota: 22
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre
choose Vendite > Effetti
keys Ctrl+N
fill Cliente: C00001
fill Scadenza: 30/04/2026
fill-cell 1 Fattura: 1
fill-cell 1 Data: 31/03/2026
fill-cell 1 Totale: 1220
fill-cell 1 Rata: 610
keys Ctrl+S
see Salvato
keys Escape
open 610
press Pagato
press Segna pagato
choose Archivi > Chiudi tutte le finestre
choose Contabilità > Prima nota
keys Ctrl+N Ctrl+1
fill Data: 05/05/2026
fill Causale: INC
fill-cell 1 Conto avere: C00001
cell 1 Avere: 610,00
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre
choose Contabilità > Scadenzari e partite
pick Prospetto: Solleciti
press Stampa
press Avvia
printed 31/05/2026 | 1.220,00 | 610,00 | 610,00
