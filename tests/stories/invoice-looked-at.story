# Who may only look at invoices prints a draft, and finds grey what would change or confirm it.
today 31/03/2026
begin in counter
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 10
keys Ctrl+S Escape
open Hotel Gabbiano
press Note
type Consegna al mattino
press OK
keys Ctrl+S Escape
choose Manutenzione > Utenti
press OK
press Nuovo
fill Utente: Anna
press Permessi
press Nessuno
type Documenti di vendita
pick Aprire: sì
press OK
press Salva
press Annulla
choose Manutenzione > Attiva parole chiave
press OK
fill Nuova parola chiave: mela42
fill Ripeti: mela42
press OK
press OK
quit

start again COUNTER
fill Utente: Anna
press OK
choose Vendite > Documenti di vendita
open Hotel Gabbiano
grey Modifica
grey Fattura elettronica
grey Testo…
press Note •
see sola lettura
grey OK
type Mio
see Consegna al mattino
not see Mio
press Annulla
press Dettagli…
type Mio
not see Mio
keys Return
keys F9 Return
printed Totale | 274,50 €
keys Escape
see Da confermare
quit
