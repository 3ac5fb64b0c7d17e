# One bill is paid, one comes back unpaid, and a third is written by hand.
today 04/06/2026
begin in billed
choose Vendite > Effetti
open 984,87
cell 1 Rata: 984,87
press Pagato
press Segna pagato
grey Pagato
close
open 984,86
press Insoluto
press Segna insoluto
# The invoice's item was never closed by its bills, so it doesn't grow.
see La rata era ancora aperta
keys Return
grey Insoluto
field Importo: 984,86
picture bill-card

keys Ctrl+N
field Numero: 3
fill Cliente: C00001
field Nostra banca: BANCA
fill Scadenza: 30/06/2026
fill-cell 1 Fattura: 7
fill-cell 1 Totale: 100
cell 1 Rata: 100,00
fill-cell 2 Fattura: 8
fill-cell 2 Rata: 20,50
field Importo: 120,50
keys Ctrl+S
kill

start again BILLED
choose Vendite > Effetti
open 120,50
cell 2 Fattura: 8
close
open 984,86
grey Insoluto

# A copy has the documents, not the marks. It has no bank of ours until one is assigned.
keys Ctrl+D
field Numero: 4
cell 1 Rata: 984,86
fill Nostra banca:
keys Ctrl+S
choose Vendite > Assegnazione degli effetti
pick Dopo la stampa assegna gli effetti alla banca: Sì
picture bill-assignment
press Stampa
press Avvia
press Assegna
see Effetti assegnati: 1.
keys Return
printed Totale | 984,86
picture of page assigned-bills
choose Vendite > Effetti e file RiBa
picture bills-panel
press Stampa
press Avvia
printed 7 … | 120,50
printed BANCA | Banca Emiliana
close
choose Archivi > Clienti e fornitori
open Bar Aurora
press Contabilità
field Partite aperte: 1.969,73
field Effetti: 2.090,22
quit
