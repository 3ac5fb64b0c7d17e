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
choose Archivi > Clienti e fornitori
press Nuovo
fill Ragione sociale: Ferramenta Bianchi
press Salva
press Annulla
# a copy keeps its rows while the list goes on
choose Modifica > Copia dell'elenco
# five are those of the fixed codes
rows 6
# letters that find nothing open nobody's card there either
type zz
see Nessuna scheda comincia con zz
keys Return
see Copia
not see Nessuna
open Ferramenta
field Ragione sociale: Ferramenta Bianchi
press Nuovo
fill Ragione sociale: Albini
press Salva
press Annulla
rows 7
# what was found is sorted too
press Trova
type C0000
keys Return
rows 2
pick Ordina per: Ragione sociale
row 1: C00002 Albini
type c00001
keys Return
field Ragione sociale: Ferramenta Bianchi
close
press Tutti
pick Ordina per: Codice
rows 7
# a name is found in the order of codes too
type alb
keys Return
field Ragione sociale: Albini
close
type zz
see Nessuna scheda comincia con zz
keys Home
not see Nessuna scheda
press Elimina
see C00001 Ferramenta Bianchi
press Elimina
close
see Copia
rows 6
# one that was deleted since says so
keys Return
see non c'è più
press OK
close
choose Archivi > Clienti e fornitori
not see E-mail
choose Modifica > Colonne dell'elenco…
# the code always stays
keys Return
see Codice 1
press Togli tutte
type E-mail
keys Return
see E-mail 2
press OK
see E-mail
not see Partita IVA
quit
start again PROVA
choose Archivi > Clienti e fornitori
see E-mail
not see Partita IVA
quit
