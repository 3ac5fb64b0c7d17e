# An order to a supplier arrives in two loads; a customer's leaves with two delivery notes, and stays open for five boxes.
today 31/03/2026
begin in shelves
choose Ordini > Ordini a fornitori
keys Ctrl+N
fill Fornitore: F00004
fill Data: 03-03-2026
field Data: 03/03/2026
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 4
to-cell 1 Prezzo
type vite4
keys Return
cell 1 Prezzo: vite4
see Scrivi un numero
fill-cell 1 Prezzo: 90
fill-cell 2 Articolo: TAZ
fill-cell 2 Quantità: 60
fill-cell 2 Prezzo: 10
fill-cell 3 Articolo: ZUC
fill-cell 3 Quantità: 80
fill-cell 3 Prezzo: 15
field Totale: 2.491,20
fill-cell 1 Consegna: 24/03/2026
press Stampa
press Avvia
see l'ordine prende il suo numero
keys Return
printed MAC | Macinacaffè | PZ | 4 | 90,00 | 360,00
printed Consegna prevista il 24/03/2026
picture of page purchase-order-print
close
see Confermato
cell 1 In ordine: 4
picture purchase-order
press Fornitore
picture purchase-order-supplier
press Consegna e fattura
field Destinatario: Emilia Forniture Srl
picture purchase-order-addresses
press Trasporto e arrivo
field Quantità residua: 144
picture purchase-order-arrival
keys F6
see Quando la merce arriva: Magazzino > Movimenti di magazzino, «Da ordine n.» 1
keys Escape
close

choose Magazzino > Movimenti di magazzino
keys Ctrl+N
fill Data: 05/03/2026
fill Da ordine n.: 1
to-cell 1 Articolo
keys Ctrl+E Ctrl+S
see Salvato
keys Escape
close

choose Ordini > Ordini clienti
keys Ctrl+N
fill Data: 09/03/2026
fill Cliente: C00001
to-cell 1 Articolo
type TAZ
keys Return
type 50
keys Return
type ZUC
keys Return
type 30
keys Return
fill-cell 1 Sconto: 10
field Totale: 2.093,25
see Da confermare
keys F9 Return Escape
see Ordine 1 · Bar Aurora
see Confermato
cell 1 Giacenza: 100
cell 1 Impegnato: 50

# From the order's card
keys F6
picture order-evasion
press Evadi
field Tipo: DT
fill Data: 10/03/2026
fill-cell 1 Quantità: 30
cell 2 Quantità: 30
keys F9 Return Return Escape
see Da fatturare
keys Escape
keys Escape
close

# From the document's
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Data: 23/03/2026
fill Da ordine n.: 1
cell 1 Quantità: 20
cell 2 Articolo:
fill-cell 1 Quantità: 15
keys F9 Return Return Escape
see Da fatturare
keys Escape
close

choose Magazzino > Movimenti di magazzino
keys Ctrl+N
fill Data: 24/03/2026
fill Da ordine n.: 1
cell 1 Quantità: 4
cell 2 Articolo:
keys Ctrl+S
see Salvato
kill

start again SHELVES
choose Ordini > Ordini a fornitori
row 1: Ingrosso 2.491,20 Evaso
not see Evaso in parte
close
choose Ordini > Ordini clienti
row 1: Aurora 2.093,25 Evaso in parte
picture orders-list
open Bar Aurora
see Evaso in parte
cell 1 Da evadere: 5
cell 1 Giacenza: 55
cell 1 Impegnato: 5
picture customer-order
press Evasione
field Valore residuo: 101,25
picture customer-order-evasion
press Cliente
picture customer-order-party
press Consegna e trasporto
picture customer-order-transport
press Spese e acconti
picture customer-order-expenses
press Scadenze
picture customer-order-due
press Riferimenti
picture customer-order-references

# What will never be delivered closes it.
press Righe
press Modifica
to-cell 1 Quantità
type 4
see La riga è già evasa
fill-cell 1 Non evadibile: 5
cell 1 Da evadere:
keys Ctrl+S
see Salvato
not see Evaso in parte
grey Evadi…
keys Escape
close

choose Ordini > Verifica degli ordini
press Verifica
press Avvia
printed Nessuna differenza.
not printed TAZ
picture of page order-verification
quit
