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
# the administrator confirms himself; he has no password yet
press OK
fill Nuova parola chiave: mela42
fill Ripeti: mela42
press OK
press OK
choose Archivi > Clienti e fornitori
press Nuovo
fill Ragione sociale: N. Bianchi e C.
fill Partita IVA: 01462790351
press Salva
# the next empty card follows
field Codice: C00002
press Annulla
row 1: C00001 N. Bianchi e C.
quit
start again PROVA
fill Utente: amministratore
fill Parola chiave: mela42
press OK
choose Archivi > Clienti e fornitori
press Trova
pick Cerca in: Ragione sociale
type N. Bi
keys Return
field Ragione sociale: N. Bianchi e C.
# his name isn't taken for a number
not see Clienti e fornitori · N.
