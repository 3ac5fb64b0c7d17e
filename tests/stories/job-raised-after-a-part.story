# A part of a job is invoiced, and then more is agreed. What is left is the new price less that part, on the order and in its prints as on the next invoice.
today 31/03/2026
begin in counter
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: POSA
fill-cell 1 Quantità: 1
fill-cell 1 Prezzo: 12000
keys F9 Return Escape
see Confermato
press Evadi…
press Evadi
fill Tipo: FT
fill-cell 1 Prezzo: 5000
keys Ctrl+S
press È una parte
see Salvat
choose Archivi > Chiudi tutte le finestre

choose Ordini > Ordini clienti
open Gabbiano
press Modifica
fill-cell 1 Prezzo: 14000
keys Ctrl+S
see Salvat
press Evasione
field Valore evaso: 5.000,00
field Valore residuo: 9.000,00
press Evadi…
press Evadi
cell 1 Prezzo: 9.000,00
keys Escape
press Abbandona
choose Archivi > Chiudi tutte le finestre
choose Ordini > Situazione degli ordini clienti
press Stampa
press Avvia
printed POSA | 5.000,00 | 9.000,00
press Chiudi
choose Archivi > Chiudi tutte le finestre
choose Ordini > Statistiche degli ordini clienti
pick Quantità: Da evadere
press Stampa
press Avvia
printed Totale generale | 9.000,00
