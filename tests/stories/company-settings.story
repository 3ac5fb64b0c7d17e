# The company's options are changed in their panel, and hold after a new start.
begin in preset
choose Manutenzione > Impostazioni dell'azienda
picture settings-1
fill Giorno dopo mese escluso: 40
see Il giorno deve essere tra 0 e 31
fill Giorno dopo mese escluso: 15
fill Tipologia proposta: zz
see Nessuna voce
fill Tipologia proposta:
pick IVA sulle spese: un'aliquota fissa
fill Aliquota fissa: 22
picture settings-2
pick Gestisci i lotti nei carichi: sì
pick La data di scadenza è necessaria: sì
picture settings-3
keys Return
see Vuoi attivare la gestione dei lotti?
press Annulla
keys Escape
see Vuoi abbandonare le modifiche?
press Annulla
keys Return
press Attiva
see Le impostazioni sono state salvate
keys Escape
kill
start again PRESET
choose Manutenzione > Impostazioni dell'azienda
field Giorno dopo mese escluso: 15
keys Ctrl+Up
fill Ultimo cliente o fornitore: 500
press Archivio
pick Documenti di vendita: sì
picture settings-4
press Salva
keys Escape
choose Manutenzione > Impostazioni dell'azienda
press Archivio
field Documenti di vendita: Sì
keys Escape
choose Archivi > Clienti e fornitori
press Nuovo
field Codice: C00501
keys Escape
keys Escape

# The day from which lots hold is kept, and is the first of the year where nothing has moved, also when the next question is declined and nothing else is stored
today 20/03/2026
kill
start again PRESET
choose Manutenzione > Impostazioni dell'azienda
grey Salva
pick Gestisci i centri di costo: sì
pick Gestisci i lotti negli scarichi: sì
press Salva
press Attiva
see centri di costo
press Annulla
keys Escape
press Abbandona
choose Manutenzione > Stato degli archivi
pick Pagina: Lotti
field In scarico dal: 01/01/2026
close
choose Manutenzione > Impostazioni dell'azienda
press Lotti
field Gestisci i lotti negli scarichi: No
keys Alt+T
field Gli articoli hanno: lotti

# Accounts get their dots as soon as that is saved
pick Metti da solo i punti nei codici dei conti: sì
press Salva
keys Escape
choose Contabilità > Partitari
fill Conto da: 4001001
field Conto da: 40.01.001
close

# Who has no second branch keeps his invoices in his own ledger
choose Manutenzione > Impostazioni dell'azienda
pick Le registrazioni: vanno allo scambio automatico
press Salva
see non entreranno più in questa prima nota
press Annulla
keys Escape
press Abbandona
choose Manutenzione > Impostazioni dell'azienda
field Le registrazioni: vanno in prima nota
