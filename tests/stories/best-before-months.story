# Sacks say when their feed is best before by its month alone. So may the list of the lots, the lot that is typed with a load, and its card.
today 31/03/2026
begin in stockroom
make file lots.txt: Articolo|Lotto o matricola|Scadenza;CAF|L1|09/2026;CAF|L2|feb-28;CAF|L3|2027-03
choose Manutenzione > Importa…
pick Archivio: Lotti
file ~/lots.txt
press Importa
press Avvia
see Schede importate: 3, Errori: 0, Warning: 0
keys Return
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Lotti
row 1: CAF L1 30/09/2026
row 2: CAF L2 29/02/2028
row 3: CAF L3 31/03/2027
open L1
press Modifica
fill Scadenza: 12/26
field Scadenza: 31/12/2026
fill Scadenza: 2027-03
field Scadenza: 31/03/2027
fill Scadenza: set-28
field Scadenza: 30/09/2028
keys Shift+Tab -
field Scadenza: 29/09/2028
fill Scadenza: 5/12
field Scadenza: 05/12/2026
fill Scadenza: 3103
field Scadenza: 31/03/2026
# what is over is next year's
fill Scadenza: 30/3
field Scadenza: 30/03/2027
fill Scadenza: 30/3/26
field Scadenza: 30/03/2026
fill Scadenza: 12/25
field Scadenza: 31/12/2025
# gauze is good for five years and more
fill Scadenza: 3/32
field Scadenza: 31/03/2032
fill Scadenza: 5/12
keys Ctrl+S
see Salvato
press Modifica
fill Produzione: 09/2026
see Questa data non esiste
fill Produzione:
keys Ctrl+S
choose Archivi > Chiudi tutte le finestre

make file giacenze.txt: Articolo|Lotto|Scadenza|Quantità|Valore unitario;CAF|L5|ott-26|7|5
choose Manutenzione > Importa…
pick Archivio: Movimenti di magazzino
file ~/giacenze.txt
press Importa
press Avvia
see Errori: 0, Warning: 0
keys Return
choose Archivi > Chiudi tutte le finestre

# Return leads to the production first, and the expiry is typed
choose Magazzino > Movimenti di magazzino
keys Ctrl+N
fill Causale: ACQ
fill-cell 1 Articolo: CAF
fill-cell 1 Quantità: 12
keys F3
type l4
keys Return
keys Return
type 8/2026
keys Return
cell 1 Scadenza: 31/08/2026
cell 1 Produzione:
fill-cell 1 Produzione: 5/2
cell 1 Produzione: 05/02/2026
fill-cell 1 Produzione:
fill-cell 1 Scadenza: 5/2
cell 1 Scadenza: 05/02/2027
fill-cell 1 Scadenza: 8/2026
keys Ctrl+S
keys Ctrl+S
see Salvato: Carico 2
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Lotti
see CAF L4 31/08/2026
see CAF L5 31/10/2026
