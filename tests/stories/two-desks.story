# A colleague finds the server and works in the same books, until the server closes.
begin in emilia
open the network
at anna
start --client
see È la prima volta che ti colleghi al server 127.0.0.1
picture first-connection
press È la stessa
choose Archivi > Clienti e fornitori
open Aurora
press Modifica
fill Seconda riga: Scritto da Anna

# The server is told who holds the card, and edits another.
at server
choose Archivi > Clienti e fornitori
open Aurora
press Modifica
see in uso da parte di
not see Amministratore
press OK
keys Escape
press Nuovo
fill Ragione sociale: Forno Neri
press Salva
press Annulla

at anna
press Salva
see Salvato
keys Escape
seconds pass 5
see Forno Neri

at server
open Aurora
field Seconda riga: Scritto da Anna

# A card that is only looked at follows her.
at anna
open Aurora
press Modifica
fill Seconda riga: Corretto da Anna
press Salva
keys Escape
at server
seconds pass 5
field Seconda riga: Corretto da Anna
keys Escape

# It can't close under her hands.
choose Archivi > Chiudi archivio
see Altri utenti stanno lavorando
press OK
rows 2
row 1: S questo computer
row 2: 127.0.0.1
see Impronta del server
grey Ferma
press Avvisa tutti
see Saranno scollegati tra 00:0
picture clients
press Ferma
not see Saranno scollegati
press Scollega tutti
see Vuoi scollegare questi utenti?
press Annulla
rows 2
fill Dopo minuti: 1
pick Quando sono usciti: Chiudi l'archivio
press Avvisa tutti

at anna
seconds pass 5
see Per favore salva il tuo lavoro
see tra 1 min
press OK

at server
seconds pass 61
row 2: !

at anna
seconds pass 5
see L'archivio è stato chiuso dal computer che lo custodisce
press OK

# The second time she is asked nothing. Then the server's machine dies.
at server
seconds pass 1
file EMILIA
choose Archivi > Apri archivio…
choose Manutenzione > Apri un nuovo esercizio…
press Procedi
at anna
choose Archivi > Apri archivio…
at server
press Avvia
see richiede che nessun altro sia collegato
press OK
at anna
choose Archivi > Clienti e fornitori
press Nuovo
fill Ragione sociale: Non va perso
at server
kill
at anna
seconds pass 5
see Il collegamento con il server è interrotto
press OK
seconds pass 5
field Ragione sociale: Non va perso
press Salva
see Il collegamento con il server è interrotto
press OK
field Ragione sociale: Non va perso
choose Archivi > Banche
see Il server non risponde. L'elenco si riempie
picture list-without-server

# It comes back, and she goes on, whether or not her program has noticed it before she saves.
at server
start again EMILIA
at anna
seconds pass 10
not see Il server non risponde
rows 2
close
press Salva
see Salvato
fill Ragione sociale: Neanche questo
at server
kill
start again EMILIA
at anna
press Salva
see Salvato
kill
at server
choose Archivi > Clienti e fornitori
open Non va perso
keys Escape
open Neanche questo
quit

# Another machine takes its address.
at server
forget key
start again EMILIA
at anna
start again --client localhost
see impronta diversa da quella che avevi confermato
press OK
quit
at server
quit
