# All books go out as files for another program: stopped halfway, then whole; with a second company, and refused to who may
# not see it.
today 31/03/2026
begin in emilia
choose Vendite > Zone
keys Ctrl+N
fill Codice: N
fill Descrizione: Pianura
keys Ctrl+S Escape
close

choose Manutenzione > Esporta tutti gli archivi…
see tutti i dati di tutte le aziende nella cartella "EMILIA.SOLV310326
picture books-export-asked
hurry Return Escape
see L'esportazione è stata interrotta
keys Return

choose Manutenzione > Esporta tutti gli archivi…
press Avvia
see Esportazione completata
picture books-export-done
keys Return
written tables.map: [QX_Zone 7 1]
written *QX_Zone.json: , "N", "Pianura", "", null, "" ],

quit
second company in EMILIA: Bianchi Impianti
start again EMILIA
choose Archivi > Azienda e magazzino…
fill Azienda: Bianchi Impianti
press OK
choose Vendite > Accordi quadro
keys Ctrl+N
fill Codice: BIANCHI
keys Ctrl+S Escape
choose Manutenzione > Esporta tutti gli archivi…
press Avvia
see Esportazione completata
keys Return
written tables.map: Bianchi Impianti
written *QX_AccordiQuadro.json: [ 1, "BIANCHI", "", "", "", "0000-00-00", "0000-00-00", "", "", "EUR", "00000002", "",
choose Archivi > Azienda e magazzino…
field Azienda: Bianchi Impianti
press Annulla

choose Manutenzione > Utenti
press OK
press Nuovo
fill Utente: Anna
pick Aziende permesse: Emilia Forniture Srl
press Salva
fill Utente: Berta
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
start again EMILIA
fill Utente: Anna
press OK
choose Manutenzione > Esporta tutti gli archivi…
see Utente non abilitato per operare su questa azienda!
keys Return
quit
start again EMILIA
fill Utente: Berta
press OK
choose Archivi > Clienti e fornitori
open Aurora
press Modifica
fill Località: Parma
choose Manutenzione > Esporta tutti gli archivi…
press Annulla
field Località: Parma
choose Manutenzione > Esporta tutti gli archivi…
press Avvia
see La scheda è stata modificata
picture books-export-open-card
press Abbandona
see Esportazione completata
see Restano fuori gli utenti
picture books-export-berta
keys Return
quit
