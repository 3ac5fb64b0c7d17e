# Who may only change the fiscal year does so to the end, entries and all.
today 31/12/2026
begin in emilia
choose Contabilità > Prima nota
keys Ctrl+N Ctrl+1
fill Data: 02/01/2026
fill Causale: GIRO
fill-cell 1 Conto dare: 14.01.001
fill-cell 1 Conto avere: 20.01.001
fill-cell 1 Dare: 10.000,00
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre
choose Manutenzione > Stato degli archivi
press Modifica
fill Stampato fino al: 31/12/2026
press Salva
press Salva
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
pick Menù: Tutti
press Nessuno
keys Tab Home
type Cambio di esercizio
keys Return
press OK
press Salva
press Annulla
quit

today 07/01/2027
start again EMILIA
fill Utente: Anna
press OK
grey Contabilità > Prima nota
choose Manutenzione > Apri un nuovo esercizio…
press Procedi
press Avvia
see Il nuovo esercizio è aperto
keys Return
choose Manutenzione > Chiudi l'esercizio precedente…
press Procedi
press Avvia
see L'esercizio precedente è chiuso
see EMILIA-2026
