# Who may only take orders also takes that of a customer who has paid a part of his last invoice.
today 31/03/2026
begin in counter
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Cliente: C00001
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 2
keys F9 Return Return Escape
see Fattura 1
choose Archivi > Chiudi tutte le finestre
choose Contabilità > Prima nota
keys Ctrl+N
fill Causale: INC
fill-cell 1 Conto dare: 14.01.001
fill-cell 1 Conto avere: C00001
fill-cell 1 Dare: 100
fill-cell 1 Avere: 100
keys Ctrl+S
see Salvato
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
type Ordini clienti
pick Creare: sì
press OK
press Salva
press Annulla
quit

start again COUNTER
fill Utente: Anna
press OK
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00001
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
keys Ctrl+S
see Salvato
kill
