# With passwords on a colleague gives his. Who finds the archive taken joins the program that has it.
begin in emilia
choose Manutenzione > Attiva parole chiave
press OK
fill Nuova parola chiave: mela42
fill Ripeti: mela42
press OK
press OK
open the network

at anna
start --client 127.0.0.1:porta
see Non conosco il server 127.0.0.1:porta
press OK
kill
share archives

# what a program holds that serves nobody isn't to be mistaken for the archive served
seed preset
hold PRESET
start again PRESET
see già aperto in un altro programma
press Collegati
see ha aperto l'archivio PRESET
press OK
quit
release

start again EMILIA
see già aperto in un altro programma
press Collegati
press È la stessa
fill Utente: Amministratore
press OK
see Senza parola chiave si entra solo dal computer che custodisce l'archivio.
fill Parola chiave: pera
press OK
see Utente o parola chiave errati

at server
choose Manutenzione > Utenti collegati
row 2: ? 127.0.0.1

at anna
fill Parola chiave: mela42
press OK
choose Archivi > Clienti e fornitori
press Nuovo
fill Ragione sociale: Ancora da salvare

# She is sent away in the middle of a card, and may still save it.
at server
press Aggiorna
keys End
press Scollega
at anna
seconds pass 5
see salva subito
not see Vuoi abbandonare
press OK
press Salva
see Salvato
press Annulla
quit

at server
seconds pass 5
rows 1
choose Archivi > Clienti e fornitori
see Ancora da salvare
quit
