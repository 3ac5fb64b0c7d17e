# What a user may not change stays as it is, whatever would change it.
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
type Articoli
press Campi
type Ricarico
keys Down Return
picture locked-fields-choice
press OK
keys Home
type Clienti e fornitori
press Campi
type Conto corrente
keys Return
press OK
press OK
press Salva
press Annulla
choose Manutenzione > Impostazioni del programma
press Documenti
pick Scrivo i prezzi di vendita con l'IVA: Sì
press Salva
keys Escape
choose Archivi > Clienti e fornitori
keys Ctrl+N
fill Ragione sociale: Forno Neri
keys Ctrl+S
see Salvato
quit

start again COUNTER
fill Utente: Anna
press OK
choose Magazzino > Articoli
open MAC
press Modifica
press Acquisto
fill Prezzo di acquisto: 100
fill Ricarico: 50
keys Ctrl+S
see Salvato
press Articolo
field Prezzo: 190,00
field Prezzo con IVA: 231,80
close
close
choose Archivi > Clienti e fornitori
open F00005
press Modifica
grey Nuovo IBAN
keys Escape Escape

# who made a card is found by everybody, though not everybody sees the users
press Trova
press Altre condizioni
type Creata da
keys Return
type Amministratore
keys Return
see Creata da Amministratore
press OK
keys Return
field Ragione sociale: Forno Neri
quit
