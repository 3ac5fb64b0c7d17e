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
choose Manutenzione > Attiva parole chiave
press OK
fill Nuova parola chiave: mela42
fill Ripeti: mela42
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
type Clienti
picture /tmp/u_rights
press Nessuno
