# Passwords are switched on while a colleague changes a card: she goes on with it under her own name.
begin in emilia
open the network
choose Manutenzione > Utenti
press OK
press Nuovo
fill Utente: Anna
press Permessi
type Clienti e fornitori
press Campi
type Conto corrente
keys Return
press OK
press OK
press Nuova parola chiave
fill Nuova parola chiave: pera42
fill Ripeti: pera42
press OK
press Salva
keys Escape Escape
at anna
start --client
press È la stessa
choose Archivi > Clienti e fornitori
open Aurora
press Modifica
fill Località: Parma

at server
choose Manutenzione > Attiva parole chiave
press OK
fill Nuova parola chiave: mela42
fill Ripeti: mela42
press OK
press OK
at anna
press Salva
see La scheda non è stata salvata
press OK
seconds pass 10
see accedi di nuovo al server
press OK
fill Utente: Anna
fill Parola chiave: pera42
press OK
press Salva
see Salvato

# The server is started anew while she changes it again, and somebody else changes it before she is back.
press Modifica
fill Seconda riga: Scritto da Anna
at server
kill
start again EMILIA
fill Parola chiave: mela42
press OK
choose Archivi > Clienti e fornitori
open Aurora
press Modifica
fill Indirizzo: Via Emilia 1
press Salva
keys Escape

# Who declines to log in is asked again when she wants to save.
at anna
press Salva
see La scheda non è stata salvata
press OK
seconds pass 10
see accedi di nuovo al server
press OK
keys Escape
seconds pass 10
not see accedi di nuovo al server
press Salva
press OK
seconds pass 10
see accedi di nuovo al server
press OK
fill Parola chiave: pera42
press OK

# She takes nothing back.
press Salva
see La scheda è stata cambiata da un altro utente
keys Escape
press Abbandona
field Indirizzo: Via Emilia 1
press Modifica
fill Seconda riga: Scritto da Anna
press Salva
see Salvato

# What she may not change is locked since she works under her own name, also in the card that was open.
press Modifica
grey Nuovo IBAN
press Condizioni
grey Conto corrente
keys Escape Escape
quit
at server
open Aurora
field Indirizzo: Via Emilia 1
field Seconda riga: Scritto da Anna
quit
