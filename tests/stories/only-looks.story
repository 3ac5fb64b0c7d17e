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
choose Manutenzione > Attiva parole chiave
press OK
fill Nuova parola chiave: mela42
fill Ripeti: mela42
press OK
press OK
choose Archivi > Clienti e fornitori
press Nuovo
fill Ragione sociale: Ferramenta Bianchi
press Salva
press Annulla
close
# users are the administrator's business
choose Manutenzione > Utenti
fill Parola chiave: mela42
press OK
press Nuovo
fill Utente: Anna
press Permessi
press Nessuno
type Parole
keys Return
see Parole chiave attive sì
keys Home
type Clienti
pick Aprire: sì
see Clienti e fornitori no sì no no
press OK
press Nuova parola chiave
fill Nuova parola chiave: pera7
fill Ripeti: pera7
press OK
press Salva
press Annulla
row 2: 2 Anna
quit
start again PROVA
fill Utente: Anna
fill Parola chiave: mela42
press OK
see Utente o parola chiave errati
fill Parola chiave: pera7
press OK
choose Archivi > Clienti e fornitori
open Ferramenta
field Ragione sociale: Ferramenta Bianchi
grey Modifica
grey Nuovo
type x
see Non sei abilitato
keys Escape
grey Elimina
grey Nuovo
# five are those of the fixed codes
rows 6
grey Manutenzione > Utenti
grey Archivi > Banche
grey Vendite > Documenti di vendita
# a word of the administrator between doesn't make him the one who works here
choose Manutenzione > Disattiva parole chiave
press Annulla
choose Manutenzione > Disattiva parole chiave
fill Parola chiave: mela42
press OK
press OK
choose Manutenzione > Attiva parole chiave
fill Parola chiave: mela42
press OK
press OK
quit
start again PROVA
field Utente: Anna
focus Parola chiave
