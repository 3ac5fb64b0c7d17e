# A saved document stays, the next one is of the same type; a stored one leads to its movement and shows its rows in detail.
today 12/03/2026
begin in counter
choose Vendite > Documenti di vendita
keys Ctrl+N Ctrl+S
fill Tipo: DT
fill Da ordine n.: 1
fill-cell 1 Articolo: taz
cell 1 Quantità: 50
keys Ctrl+S
see Salvato
field Cliente: C00001
keys Ctrl+N
field Tipo: DT
field Cliente:
cell 1 Articolo:
keys F5
see Uno scontrino entra solo in una fattura nuova
keys Return
fill Tipo: FT
fill Cliente: C00002
fill-cell 1 Articolo: MAC
keys Ctrl+S
see Manca la quantità
press Annulla
caret 1 Quantità
type 2
keys Alt+1
focus Cliente
to-cell 2 Articolo
keys Alt+3 Alt+1
caret 2 Articolo
keys Ctrl+S
see Salvato
keys Escape
picture documents-list

open Bar Aurora
keys Ctrl+Up
see Scarico
cell 1 Quantità: 50
keys Escape
close
to-cell 2 Articolo
keys F8
fill Conto:
fill Maggiorazione %: 10
field Netto: 858,00
press OK
cell 2 Importo: 858,00
keys Ctrl+S
see Salvato
keys Ctrl+Down
see Ordine 1 · Bar Aurora
keys Escape
close
keys F9 Escape
see Da confermare
keys F9 Return Return Escape
see Da fatturare
quit
