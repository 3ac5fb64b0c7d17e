# What went back to a supplier with a delivery note cost what his invoice says later, also once the note is corrected.
today 31/03/2026
steps stock is worth
    choose Archivi > Chiudi tutte le finestre
    choose Magazzino > Stampe > Giacenze e valorizzazione
    pick Stampa: Giacenze valorizzate
    fill Giacenze al: 31/03/2026
    press Stampa
    press Avvia
    printed Totale | #
    keys Escape
    choose Archivi > Chiudi tutte le finestre
begin in stockroom
choose Magazzino > Movimenti di magazzino
keys Ctrl+N
fill Data: 03/03/2026
fill Causale: ACQ
fill Cliente/fornitore: F00004
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 30
fill-cell 1 Valore unitario: 12
keys Ctrl+S
open Altra merce
see Salvato
keys Ctrl+N
fill Data: 04/03/2026
fill Causale: ACQ
fill Cliente/fornitore: F00004
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 10
fill-cell 1 Valore unitario: 12
keys Ctrl+S
open Altra merce
see Salvato
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Cliente: F00004
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 20
cell 1 Prezzo: 12,00
fill-cell 2 Articolo: TAZ
fill-cell 2 Quantità: 10
keys F9 Return Return Escape
see DdT 1
do stock is worth: 120,00

choose Magazzino > Movimenti di magazzino
open 03/03/2026
press Modifica
fill-cell 1 Valore unitario: 11
keys Ctrl+S
see Salvato
do stock is worth: 110,00

# One piece stays here: the paper keeps its price, and the goods of the other load their cost.
choose Vendite > Documenti di vendita
open Ingrosso
press Modifica
fill-cell 1 Quantità: 19
cell 1 Prezzo: 12,00
keys Ctrl+S
see Salvato
do stock is worth: 121,00

# None of the first load went back after all. The other row keeps its own cost.
choose Vendite > Documenti di vendita
open Ingrosso
press Modifica
to-cell 1 Quantità
keys Ctrl+E Ctrl+S
see Salvato
do stock is worth: 330,00
