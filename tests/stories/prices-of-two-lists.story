# Prices for two lists are typed on an article's card before it is saved: both stay.
today 31/03/2026
begin in stockroom
choose Magazzino > Articoli
open MAC
press Modifica
press Listino…
press Scegli
fill Prezzo di listino: 150
press Listino…
pick Listino: 2 · Ingrosso
press Scegli
fill Prezzo di listino: 140
press Listino…
pick Listino: 1 · Dettaglio
press Scegli
field Prezzo di listino: 150,00
keys Ctrl+S
see Salvato MAC
press Vendita
field Prezzo di listino: 150,00
press Listino…
pick Listino: 2 · Ingrosso
press Scegli
field Prezzo di listino: 140,00
