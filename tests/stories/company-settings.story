# The company's options are changed in their panel, and hold after a new start.
begin in preset
choose Manutenzione > Impostazioni dell'azienda
picture settings-1
fill Giorno fisso di scadenza: 40
see Il giorno deve essere tra 0 e 31
fill Giorno fisso di scadenza: 15
fill Tipologia proposta: zz
see non è in tabella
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
field Giorno fisso di scadenza: 15
keys Ctrl+Up
fill Ultimo cliente o fornitore: 500
press Archivio
picture settings-4
press Salva
keys Escape
choose Archivi > Clienti e fornitori
press Nuovo
field Codice: C00501
