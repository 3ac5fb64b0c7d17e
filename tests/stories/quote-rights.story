# Who may only create quotes saves them with their numbers, though he may change no type of document.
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
press Nuovo
fill Utente: Anna
press Permessi
press Nessuno
type Preventivi
pick Creare: sì
press OK
press Salva
press Annulla
quit

start again COUNTER
fill Utente: Anna
press OK
choose Vendite > Preventivi
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 10
keys Ctrl+S
see Salvato: Preventivo 1
keys Ctrl+N
field Numero: 2
kill
