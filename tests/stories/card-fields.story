# A dotted field must be filled; a code takes small letters and shows its name; yes and no is a check box.
begin in emilia
choose Archivi > Clienti e fornitori
press Nuovo
fill Indirizzo: Via Emilia 1
press Salva
see Questo campo è obbligatorio
focus Ragione sociale
fill Ragione sociale: Forno Neri
pick Privato: Sì
field Persona fisica: Sì
fill Pagamento: bb30
field Pagamento: BB30
see Bonifico 30
fill Addebito spese: n
field Addebito spese: No
fill Data di nascita: 010280
keys Shift+Tab
field Data di nascita: 01/02/1980
press Salva
press Annulla
open Forno Neri
field Privato: Sì

# An emptied field takes along what it had brought; who goes through the cards stays on the page that he looks at.
keys Escape Escape
choose Archivi > Banche dell'azienda
open BANCA
press Modifica
field ABI: 09871
fill Banca:
field ABI:
keys Escape
press Abbandona
keys Escape
close
choose Archivi > Clienti e fornitori
open Bar Aurora
press Condizioni
press Successivo
see Hotel Gabbiano
see Pagamento
press Modifica
see Pagamento

# A template brings its letter and its terms to a new card, not the number that it was made with.
keys Escape Escape
choose Modifica > Scheda modello…
fill Codice: F
press Condizioni
fill Pagamento: BB30
keys Ctrl+S Ctrl+N
fill Ragione sociale: Molino Rossi
keys Ctrl+S
choose Modifica > Riempi dal modello
field Codice: F00008
press Condizioni
field Pagamento: BB30

# It is there for the new card that follows one that was looked at.
choose Archivi > Chiudi tutte le finestre
choose Archivi > Clienti e fornitori
open Bar Aurora
grey Modifica > Riempi dal modello
keys Ctrl+N
choose Modifica > Riempi dal modello
field Codice: F00008

# The menu edits what is marked in the field.
fill Indirizzo: Via Emilia 1
keys Shift+Tab
choose Modifica > Taglia
field Indirizzo:
choose Modifica > Incolla
field Indirizzo: Via Emilia 1
keys Ctrl+A
choose Modifica > Cancella
field Indirizzo:
choose Modifica > Annulla
field Indirizzo: Via Emilia 1
