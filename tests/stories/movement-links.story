# Open windows follow a movement at once; the movement prints its labels and leads to its order and its lots.
today 31/03/2026
begin in stockroom
choose Magazzino > Articoli
open MAC
press Modifica
press Altri dati
pick Stampa etichette: Sì
keys Ctrl+S
field Giacenza: 0

choose Magazzino > Movimenti di magazzino
keys Ctrl+N
fill Data: 05/03/2026
fill Causale: ACQ
fill-cell 1 Articolo: CAF
fill-cell 1 Quantità: 3
press Etichette
see Nessun articolo del movimento ha «Stampa etichette» nella sua scheda
press OK
press Lotti…
type a1
keys Return Ctrl+S
see Senza scadenza questo lotto non si potrà vendere
press Continua
fill Da ordine n.: 1
press Etichette
press Avvia
printed Macinacaffè
not printed Tazzine
close
keys Ctrl+S
see Salvato: Carico 1
press Precedente
keys Shift+Ctrl+Up
see A1
close
close
to-cell 2 Articolo
keys Ctrl+Down
see Ingrosso Padano
cell 1 Articolo: MAC
close
close
close
row 1: ACQ F00004 Ingrosso Padano
picture movements
close

field Giacenza: 4
picture article-followed
press Stampe…
keys Escape
press Stampe…
type f
see Nessun
press OK
close
row 3: MAC Macinacaffè 4
picture articles
quit
