# Two companies in one archive, each with its own warehouses; a user may be kept to one of them.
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
quit
second company in PROVA: Bianchi Impianti
start again PROVA
choose Magazzino > Magazzini
row 1: 01 Magazzino principale
choose Archivi > Azienda e magazzino…
field Azienda: Emilia Forniture
fill Azienda: Bianchi Impianti
# the one shown belonged to the other company
field Magazzino:
press OK
choose Magazzino > Magazzini
row 1: B1 Magazzino di Bianchi Impianti
close
choose Archivi > Azienda e magazzino…
field Azienda: Bianchi Impianti
press Annulla

# an unsaved card keeps its company
choose Archivi > Clienti e fornitori
press Nuovo
fill Ragione sociale: Zanetti Edilizia
choose Archivi > Azienda e magazzino…
fill Azienda: Emilia Forniture
press OK
press Torna alla scheda
field Ragione sociale: Zanetti Edilizia
press Salva
press Annulla
close

# Anna works for the first company alone
choose Manutenzione > Utenti
press OK
press Nuovo
fill Utente: Anna
pick Aziende permesse: Emilia Forniture
press Salva
press Annulla
close
choose Manutenzione > Attiva parole chiave
press OK
fill Nuova parola chiave: mela42
fill Ripeti: mela42
press OK
press OK
quit
start again PROVA
fill Utente: Anna
press OK
choose Archivi > Azienda e magazzino…
field Azienda: Emilia Forniture
focus Magazzino
press OK
choose Magazzino > Magazzini
row 1: 01 Magazzino principale
quit
