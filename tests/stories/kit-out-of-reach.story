# A kit waits for the price of an article that can't be read, and keeps those that it has
today 31/03/2026
begin in counter
choose Magazzino > Articoli
keys Ctrl+N Ctrl+3
fill Codice: TAZ6
fill Articolo principale: TAZ
keys Ctrl+S
see Salvato
keys Ctrl+N Ctrl+2
fill Codice: KIT
fill-cell 1 Articolo: TAZ
fill-cell 1 Prezzo: -1
fill-cell 2 Articolo: ZUC
keys Ctrl+S
see Salvato
quit
damage in COUNTER: DBMG TAZ
start again COUNTER
choose Magazzino > Articoli
press OK
keys Ctrl+N Ctrl+2
to-cell 1 Articolo
type TAZ6
keys Return
see danneggiato in questo punto
keys Return Return
see danneggiato in questo punto
press OK
cell 1 Quantità:
keys Escape
press Abbandona
open KIT
press Modifica
fill Totale voluto: 100
see danneggiato in questo punto
press OK
cell 1 Prezzo: -1,00
