# A customer brings back what his delivery note still charges, and the warehouse loads it. Whoever makes the month's invoices reads that: he would pay for it.
today 31/03/2026
steps show
    choose Archivi > Chiudi tutte le finestre
    choose #
steps invoices
    do show: Vendite > Fatturazione differita e stampa in serie
    press Stampa
begin in counter
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: DT
fill Data: 10/03/2026
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 2
keys F9 Return Return Escape
see Da fatturare
do show: Magazzino > Movimenti di magazzino
keys Ctrl+N
fill Data: 12/03/2026
fill Causale: RESC
fill Cliente/fornitore: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
keys Ctrl+S
see Salvato
do invoices
see MAC è nel carico
press Annulla

# Without the load the note can have what he has kept, and nobody is asked.
do show: Magazzino > Movimenti di magazzino
open 12/03/2026
keys Escape Delete
press Elimina
do show: Vendite > Documenti di vendita
open 10/03/2026
press Modifica
fill-cell 1 Quantità: 1
keys Ctrl+S
see Salvato
do invoices
press Avvia
printed Totale | 231,80 €
