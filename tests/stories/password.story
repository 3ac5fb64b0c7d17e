# A wrong password is refused at the field; the third time the archive stays closed and the program open.
today 12/03/2026
start
press Avanti
fill Ragione sociale: Emilia Forniture
press Avanti
press Avanti
press Avanti
fill Nome dell'archivio: PROVA
press Avanti
press Avanti
press Avanti
press Conferma
# no administrator may be without one
choose Manutenzione > Utenti
press OK
press Nuovo
fill Utente: *Carla
press Salva
close
close
keys Alt+Z V
press OK
fill Nuova parola chiave: mela42
fill Ripeti: mela42
press OK
see Manca a: *Carla
press OK
choose Manutenzione > Utenti
fill Parola chiave: mela42
press OK
open *Carla
press Modifica
press Nuova parola chiave
fill Nuova parola chiave: pera42
fill Ripeti: pera42
press OK
press Salva
field Parola chiave: ••••••••
close
close
# its letter stays, whatever the line is called now
keys Alt+Z V
fill Parola chiave: mela42
press OK
see Le parole chiave sono attive
press OK
quit
start again PROVA
# who logged in last is proposed: only the password is missing
focus Parola chiave
field Utente: *Amministratore
type pera
press OK
see Utente o parola chiave errati
press OK
press OK
see è stata sbagliata per 3 volte
press OK
file PROVA
keys Ctrl+O
fill Parola chiave: mela42
press OK
choose Archivi > Clienti e fornitori
# five are those of the fixed codes
rows 5
# who has told his to somebody chooses another, and can't do without
choose Manutenzione > Cambia parola chiave…
fill Parola chiave: mela42
press OK
press OK
see le parole chiave non proteggono nulla
not see Chiudi Norvo
press OK
choose Manutenzione > Cambia parola chiave…
fill Parola chiave: mela42
press OK
fill Nuova parola chiave: kiwi42
fill Ripeti: kiwi42
press OK
quit
start again PROVA
fill Parola chiave: mela42
press OK
see Utente o parola chiave errati
press OK
fill Parola chiave: kiwi42
press OK
choose Archivi > Clienti e fornitori
rows 5
quit
