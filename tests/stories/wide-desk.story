# On a wide screen a card opens beside its list: a click there shows the next one. One that came without its
# list moves beside it.
today 31/03/2026
screen 1920 1080
begin in counter
choose Archivi > Clienti e fornitori
open Bar Aurora
picture wide-desk
click Hotel Gabbiano
keys Return
field Ragione sociale: Hotel Gabbiano
close
close
choose Ordini > Ordini clienti
open Bar Aurora
keys F6
press Evadi
keys Ctrl+S
choose Magazzino > Movimenti di magazzino
choose Magazzino > Movimenti di magazzino
click Bar Aurora
quit
