# Three machines: nobody gets in until the network is opened, and then with a password alone.
today 31/03/2026
begin in emilia
choose Manutenzione > Utenti
press OK
press Nuovo
fill Utente: Anna
press Salva
keys Escape
press Nuovo
fill Utente: Bruno
press Permessi
press Nessuno
type Clienti
keys Return
press OK
press Nuova parola chiave
fill Nuova parola chiave: pera42
fill Ripeti: pera42
press OK
press Salva
keys Escape Escape
choose Manutenzione > Attiva parole chiave
press OK
fill Nuova parola chiave: mela42
fill Ripeti: mela42
press OK
press OK

at anna
start --client 10.77.0.1
see Non riesco a collegarmi al server 10.77.0.1
press OK
at server
open the network
at anna
quit
start again --client
see È la prima volta che ti colleghi al server 10.77.0.1
press È la stessa
fill Utente: Anna
press OK
see Senza parola chiave si entra solo dal computer che custodisce l'archivio
fill Utente: Bruno
fill Parola chiave: pera42
press OK
choose Archivi > Clienti e fornitori
open Aurora
press Modifica
fill Seconda riga: Scritto da un altro computer
press Salva
see Salvato
grey Contabilità > Prima nota
at server
choose Manutenzione > Utenti collegati
row 2: Bruno 10.77.0.2
picture office
press Chiudi

# Another machine that offers the same archive isn't taken for the first one
at anna
quit
at server
quit
at carlo
share archives
start again EMILIA
fill Utente: Amministratore
fill Parola chiave: mela42
press OK
open the network
at anna
start again --client
see Finora l'archivio EMILIA era sul server 10.77.0.1
see 10.77.0.3
picture another-server
press Annulla
kill
at carlo
quit
