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
