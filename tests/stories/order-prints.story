# What is still to deliver, from the menu and from the cards.
today 31/03/2026
begin in counter
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 10
fill-cell 1 Consegna: 10/04/2026
grey Situazione
keys F9 Return Escape
keys Escape
close
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Cliente: C00001
fill Da ordine n.: 1
press Continua
fill-cell 1 Quantità: 20
keys Ctrl+S
see Salvato
keys Escape
close

choose Ordini > Situazione degli ordini clienti
picture situation-panel
press Stampa
press Avvia
printed Totale C00002 | 10,00 | 10,00 | 1.900,00
picture of page situation
close
close
choose Ordini > Articoli ordinati dai clienti
press Stampa
press Avvia
printed Totale TAZ | 50,00 | 20,00 | 30,00
picture of page ordered-articles
close
close
choose Ordini > Elenco degli ordini clienti
picture order-list-panel
press Stampa
press Avvia
printed MAC | 10/04/2026 | 10,00 | 10,00 | 1.900,00
picture of page order-list
close
close
choose Ordini > Giacenza futura
press Stampa
press Avvia
printed 10/04/2026 | C00002 | 6,00 | -10,00 | -4,00 | *
picture of page future-stock
close
close

choose Ordini > Ordini clienti
open Bar Aurora
picture order-with-situation
press Situazione
printed TAZ | Tazzine | 31/03/2026 | 20,00
picture of page order-movements
close
file ~/situazione.txt
keys Ctrl+F5
written situazione.txt: Tazzine
close
close
choose Archivi > Clienti e fornitori
open Bar Aurora
press Ordini
printed TAZ | Tazzine | 50,00 | 20,00 | 30,00
close
close
close
choose Magazzino > Articoli
open Macinacaffè
press Stampe…
type c
printed C00002 | 10/04/2026 | 10,00
quit
