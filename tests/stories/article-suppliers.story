# An article gets a second supplier and a list price; a kit is typed and brought to its total.
today 31/03/2026
begin in stockroom
choose Magazzino > Articoli
open MAC
press Modifica
press Acquisto
fill Fornitore: F00004
fill Prezzo di catalogo: 100
fill Suo sconto: 10+5
field Prezzo di acquisto: 85,50
press Fornitori…
cell 1 Ragione sociale: Ingrosso Padano
fill-cell 2 Fornitore: F00005
fill-cell 2 Sconto: 20
cell 2 Prezzo: 80,00
fill Fornitore attuale: 2
picture article-suppliers
keys Ctrl+S
field Fornitore: F00005
field Prezzo di acquisto: 80,00

press Listino…
pick Listino: 2 · Ingrosso
picture article-list
press Scegli
focus Prezzo di listino
type 150
keys Ctrl+S
see Scritti a mano, restano i prezzi di vendita: MAC 190,00 (non 100,00)
press Vendita
field Nome: Ingrosso
field Prezzo di listino: 150,00
press Acquisto
field Fornitore: F00005

keys Ctrl+N Ctrl+2
type duo
keys Return
type Due pezzi
fill-cell 1 Articolo: TAZ
fill-cell 2 Articolo: BAR
see Un kit non può contenere un altro kit
fill-cell 2 Articolo: CAF
field Totale: 40,50
fill Totale voluto: 81
cell 1 Prezzo: 45,00
keys Ctrl+S
see Salvato DUO
quit
