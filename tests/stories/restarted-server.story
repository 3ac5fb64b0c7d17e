# The server is started anew while a colleague changes a card, and somebody else changes it before she is back.
begin in emilia
at anna
start --client
press È la stessa
choose Archivi > Clienti e fornitori
open Aurora
press Modifica
fill Seconda riga: Scritto da Anna

at server
kill
start again EMILIA
choose Archivi > Clienti e fornitori
open Aurora
press Modifica
fill Indirizzo: Via Emilia 1
press Salva
keys Escape

# She goes on, and takes nothing back.
at anna
seconds pass 10
press Salva
see La scheda è stata cambiata da un altro utente
keys Escape
press Abbandona
field Indirizzo: Via Emilia 1
press Modifica
fill Seconda riga: Scritto da Anna
press Salva
see Salvato
quit
at server
open Aurora
field Indirizzo: Via Emilia 1
field Seconda riga: Scritto da Anna
quit
