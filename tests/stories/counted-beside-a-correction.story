# Two colleagues count the same cups. The first one registers what he has found missing, while the other one still types: she has found them all, and her count holds.
today 31/03/2026
steps register differences
    pick Stampa: Differenze
    pick Registra le rettifiche: Sì
    press Stampa
    press Avvia
    press Registra
    see Articoli rettificati: 1.
    keys Return
begin in counter
open the network
at anna
start --client
press È la stessa
choose Magazzino > Inventario fisico
press Conteggi
fill-cell 2 Contato: 70
at server
choose Magazzino > Inventario fisico
press Conteggi
fill-cell 2 Contato: 64
keys Ctrl+S
do register differences
at anna
keys Ctrl+S
press Conteggi
cell 2 Giacenza: 64
cell 2 Contato: 70
keys Escape
do register differences
printed TAZ | 64,00 | 70,00 | 6,00
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Articoli
row 4: TAZ 70
