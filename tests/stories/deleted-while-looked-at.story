# Who goes through the articles stands at one that a colleague deletes, and goes on with the next one.
begin in counter
open the network
at anna
start --client
press È la stessa
at server
choose Magazzino > Articoli
open MAC
press Successivo
field Codice: POSA
at anna
choose Magazzino > Articoli
open POSA
keys Escape
press Elimina
press Elimina
not see POSA
at server
seconds pass 5
see La scheda non c'è più
press Successivo
field Codice: TAZ
press Precedente
field Codice: MAC
