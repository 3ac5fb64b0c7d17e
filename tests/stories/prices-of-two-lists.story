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

# A kit for 120 costs them what their list says: its card tells so.
keys Ctrl+N Ctrl+2
fill Codice: SET
fill-cell 1 Articolo: TAZ
fill Totale voluto: 20
keys Ctrl+S
see Salvato SET
fill Codice: SET2
fill-cell 1 Articolo: MAC
fill Totale voluto: 120
keys Ctrl+S
see Chi ha un listino paga il kit a listino
