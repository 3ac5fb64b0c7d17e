# A customer from his first day to his last: helped and corrected field by field, found again, changed, deleted.
today 12/03/2026
start
press Avanti
fill Ragione sociale: Emilia Forniture
press Avanti
press Avanti
press Avanti
fill Nome dell'archivio: VITA
press Avanti
press Avanti
press Avanti
press Conferma
choose Archivi > Clienti e fornitori
press Nuovo
fill Ragione sociale: Zanetti Edilizia

# Return passes the country, which is there already
fill CAP: 42121
type RE
keys Return
focus Partita IVA

# a wrong check digit is asked about; the caret stays for the right one
fill Partita IVA: 01462790352
see La partita IVA non è corretta
press Annulla
focus Partita IVA
hurry Return Return
focus Partita IVA
fill Partita IVA: 01462790351

# so is a wrong tax code
fill Codice fiscale: RSSMRA80A01H501X
see Il codice fiscale non è corretto
press Annulla
focus Codice fiscale
fill Codice fiscale: rssmra80a01h501u
field Codice fiscale: RSSMRA80A01H501U

# a foreign firm's number isn't judged by Italian rules
fill Nazione: Germania
fill Partita IVA: 811569869
fill Nazione: Italia
fill Partita IVA: 01462790351

# a zone that doesn't exist is refused at the field, and nothing typed is lost
fill Zona: ZZ
see Nessuna voce “ZZ”
fill Zona:
press Anagrafica
field Ragione sociale: Zanetti Edilizia
field Codice fiscale: RSSMRA80A01H501U
press Salva
field Codice: C00002
see Salvato C00001
fill Ragione sociale: Forlì Arredi
press Salva
press Annulla
# five are those of the fixed codes
rows 7

# a used code is refused in words
press Nuovo
fill Codice: C00001
see già
fill Codice: C00003
press Annulla
press Abbandona

# changed under its lock, and still there after a kill
open Zanetti
press Modifica
fill Località: Parma
press Salva
press Chiudi
kill
start again VITA
choose Archivi > Clienti e fornitori
row 1: C00001 Zanetti Edilizia Parma

# found without its accent, and deleted
press Trova
pick Cerca in: Ragione sociale
type forli
keys Return
field Ragione sociale: Forlì Arredi
press Chiudi
open Forlì
press Chiudi
press Elimina
press Elimina
rows 6

# who writes suppliers goes on with them
press Nuovo
fill Codice: F
fill Ragione sociale: Grossista
press Salva
see Salvato F
keys Escape
press Nuovo
field Codice: F00004
quit
