# An invoice of three rows, typed and confirmed without looking up.
today 12/03/2026
begin in counter
choose Vendite > Documenti di vendita
keys Ctrl+N
type C00002
keys Return
type MAC
keys Return
type 4
keys Return
type TAZ
keys Return
type 12
keys Return
type ZUC
keys Return
type 10
keys Return F9 Return
see Fattura 1 a Hotel Gabbiano: confermi?
grey Vendite > Documenti di vendita
keys Return
printed Totale | 1.542,60 €
keys Escape
see Fattura 1 · Hotel Gabbiano
see Confermato
field Totale: 1.542,60

# Its customer and its amounts stay; what only describes it may change.
press Modifica
type C00003
see Il documento è confermato
press Spese e acconti
grey Prima fattura di acconto/Imponibile
press Righe
to-cell 1 Quantità
type 5
see si correggono con una nota di credito
cell 1 Quantità: 4
fill-cell 1 Descrizione: Macinacaffè da banco
keys Ctrl+S
see Salvato
kill

start again COUNTER
choose Vendite > Documenti di vendita
open Hotel Gabbiano
see Confermato
cell 1 Descrizione: Macinacaffè da banco
cell 1 Giacenza: 2
press Colli
press Avvia
printed Hotel Gabbiano
printed Collo 1 di 1
picture of page parcel-label
quit
