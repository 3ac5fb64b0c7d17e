# Who may only take orders does so to the end, and is told at once what others do with them.
today 31/03/2026
begin in counter
choose Manutenzione > Attiva parole chiave
press OK
fill Nuova parola chiave: mela42
fill Ripeti: mela42
press OK
press OK
choose Manutenzione > Utenti
fill Parola chiave: mela42
press OK
press Elimina
see non si può eliminare
press OK
press Nuovo
fill Utente: Anna
press Permessi
# of a menu at a time
pick Menù: Vendite
press Nessuno
pick Menù: Tutti
keys Return
type Confermare fatture
see Confermare fatture e note no
keys Home
type Ordini clienti
see Ordini clienti sì sì sì sì
press Nessuno
keys Return
keys Home
type Confermare ordini dei clienti
keys Return
keys Home
type Evasione degli ordini
keys Return
press OK
press Salva
press Annulla
quit

start again COUNTER
fill Utente: Anna
press OK
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 10
keys F9 Return
see Confermato
# the goods leave by others' documents
grey Evadi…
grey Vendite > Documenti di vendita
grey Ordini > Ordini a fornitori
choose Ordini > Evasione degli ordini
pick Genera documenti o movimenti: Sì
press Evadi
see Non sei abilitato
close
press Note
type Consegnare dal retro
press Invia a tutti
see Nessun altro lavora
press OK
keys Escape
kill
