# Who writes the invoices and has no right to the commissions puts a wrong agent right.
today 31/03/2026
begin in represented
choose Vendite > Agenti
keys Ctrl+N
fill Codice: A2
fill Ragione sociale: Luca Riva
keys Ctrl+S
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: FT
fill Cliente: C00006
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 2
keys F9 Return Return Escape
see Confermato
choose Archivi > Chiudi tutte le finestre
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
type Documenti di vendita
keys Return
press OK
press Salva
press Annulla
quit

start again REPRESENTED
fill Utente: Anna
press OK
choose Vendite > Documenti di vendita
open FT 1
press Modifica
press Cliente
fill Agente: A2
keys Ctrl+S
see Salvato
kill
