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
picture /tmp/rec1
fill Pagamento: bb30
field Pagamento: BB30
see Bonifico 30
fill Addebito spese: n
field Addebito spese: No
picture /tmp/rec2
fill Conto collegato:
picture /tmp/rec3
fill Data di nascita: 010280
keys Shift+Tab
field Data di nascita: 01/02/1980
picture /tmp/rec4
press Salva
press Annulla
open Forno Neri
field Privato: Sì
close
choose Contabilità > Condizioni di pagamento
press Nuovo
picture /tmp/rec5
choose Contabilità > Causali contabili
press Nuovo
picture /tmp/rec6
