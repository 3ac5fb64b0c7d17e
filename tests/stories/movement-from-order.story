# An order is received in two loads; a kit becomes its components; the movement is printed, and the stock verified.
today 31/03/2026
begin in stockroom
choose Magazzino > Movimenti di magazzino
keys Ctrl+N
fill Data: 05/03/2026
fill Da ordine n.: 7
see Non c'è un ordine a fornitore con questo numero
fill Da ordine n.: 1
see Dall'ordine 1 del
field Cliente/fornitore: F00004
field Causale: ACQ
cell 1 Valore unitario: 90,00
cell 2 U.m.: CF
field Quantità fiscale: 64
to-cell 1 Articolo
keys Ctrl+E
keys Ctrl+S
see Salvato: Carico 1

fill Da ordine n.: 1
cell 1 Articolo: MAC
cell 2 Articolo:
fill-cell 2 Articolo: BAR
type 2
keys Return
cell 2 Quantità: 12
caret 4 Articolo
fill-cell 2 Valore unitario: 20
fill-cell 3 Valore unitario: 190
to-cell 1 Quantità
press Dettagli…
fill Riferimento: Bancale 3
picture movement-details
press OK
picture movement-from-order
press Stampa
press Avvia
printed MAC | Macinacaffè | PZ | 4,00 | 90,00 | 360,00
printed Totale | 980,00
picture of page movement-print
close
press Riepilogo
press Avvia
printed Totale | 980,00 | 215,60
picture of page movement-summary
close
keys Ctrl+N
fill Da ordine n.: 1
see L'ordine è già stato evaso per intero
fill Da ordine n.:
keys Escape
press Abbandona
close

choose Magazzino > Articoli
open TAZ
field Giacenza: 72
field Impegnato: 50
field In ordine: 0
keys Escape
open BAR
picture kit
keys Escape
close
choose Magazzino > Verifica delle giacenze
press Verifica
press Avvia
printed Nessuna differenza: le giacenze corrispondono ai movimenti.
picture of page verification
quit
