# Who may only create cards sees no other one, whichever way he tries.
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
choose Manutenzione > Utenti
fill Parola chiave: mela42
press OK
press Nuovo
fill Utente: Anna
press Permessi
press Nessuno
type Clienti
pick Creare: sì
press OK
press Salva
press Annulla
quit
start again PROVA
fill Utente: Anna
press OK
choose Archivi > Clienti e fornitori
# the list opens, its cards don't
open Ferramenta
see Non sei abilitato
press OK
grey Apri
# nor what the list could show of it
choose Modifica > Colonne dell'elenco…
see Non sei abilitato
press OK
# nor by a search that finds one, or from a copy of the list
press Trova
pick Cerca in: Ragione sociale
type Ferr
keys Return
see Non sei abilitato
press OK
choose Modifica > Copia dell'elenco
open Ferramenta
see Non sei abilitato
press OK
close
# a new card is his to make; from there the others stay closed too
press Nuovo
fill Ragione sociale: Albini
press Salva
press Precedente
see Non sei abilitato
press OK
quit
