# Who may only make Intrastat records takes the goods that others have entered, and they count as declared.
today 31/03/2026
begin in european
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
pick Menù: Tutti
keys Tab
type Genera Intrastat
keys Return
press OK
press Salva
press Annulla
quit

start again EUROPEAN
fill Utente: Anna
press OK
choose Contabilità > Genera Intrastat
pick Crea le schede: Sì
press Genera
press Avvia
see Schede Intrastat create: 3.
keys Return
printed MOKA | 76151080 | 500,00
close
choose Contabilità > Genera Intrastat
field Data dal: 01/04/2026
