today 12/03/2026
start
press Avanti
fill Nome dell'archivio: PROVA
press Avanti
press Avanti
press Avanti
fill Ragione sociale: Emilia Forniture
press Avanti
press Avanti
press Avanti
press Conferma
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
