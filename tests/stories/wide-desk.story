# On a wide screen a card opens beside its list: a click there shows the next one.
today 31/03/2026
screen 1920 1080
begin in counter
choose Archivi > Clienti e fornitori
open Bar Aurora
picture wide-desk
click Hotel Gabbiano
keys Return
field Ragione sociale: Hotel Gabbiano
quit
