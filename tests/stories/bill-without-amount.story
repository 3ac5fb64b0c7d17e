# A bill without an amount doesn't go to the bank, which would refuse the whole file.
today 20/04/2026
begin in emilia
choose Vendite > Effetti
keys Ctrl+N
fill Cliente: C00001
fill Scadenza: 31/05/2026
fill-cell 1 Fattura: 1
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre
choose Vendite > Effetti e file RiBa
pick Stampa: File RiBa
file ~/riba.txt
press Stampa
press Avvia
see L'importo dell'effetto nr. 1 manca
