# The grinder costs 210 from the 1st of April, typed in March. Whoever asks then hears it, from whatever list.
today 25/03/2026
begin in counter
choose Magazzino > Articoli
open MAC
press Modifica
press Vendita
fill Prossimo prezzo: 210
keys Ctrl+S
see Il prossimo prezzo non ha il giorno
keys Escape
fill In vigore dal: 01/04/2026
keys Ctrl+S
see Salvato
close
row 2: MAC 190,00
quit
today 05/04/2026
start again COUNTER
choose Magazzino > Articoli
open MAC
field Prezzo: 210,00
close
row 2: MAC 210,00
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Stampe > Anagrafiche
press Altre condizioni
type Prezzo con IVA
keys Return
type >250
keys Return
see Prezzo con IVA >250
press OK
press Stampa
press Avvia
printed MAC | 210,00
keys Escape
choose Archivi > Chiudi tutte le finestre
choose Vendite > Stampe > Listino prezzi
press Altre condizioni
type Prezzo con IVA
keys Return
type >250
keys Return
press OK
press Stampa
press Avvia
printed MAC | 210,00
keys Escape
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Cliente: C00001
to-cell 1 Articolo
keys F4
row 2: MAC 210,00
