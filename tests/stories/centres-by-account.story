# A firm allocates what its bank pays, as the accounts on the other side say.
today 31/03/2026
begin in centred
choose Manutenzione > Impostazioni dell'azienda
pick Solo sui conti segnati: Sì
press Salva
keys Escape
choose Contabilità > Piano dei conti
type 14.01.001
open 14.01.001
press Modifica
pick Centri di costo: Sì
keys Ctrl+S
choose Archivi > Chiudi tutte le finestre

choose Contabilità > Prima nota
keys Ctrl+N Ctrl+1
fill Data: 25/03/2026
fill Causale: GIRO
fill-cell 1 Conto dare: 31.02.005
fill-cell 1 Conto avere: 14.01.001
fill-cell 1 Dare: 80
cell 1 CdC: -*
press Proponi
keys Ctrl+K
cell 1 Centro: SEDE
cell 1 Conto: 31.02.005
cell 1 Valore: 80,00
picture centres-by-account
keys Ctrl+S Ctrl+S
see Salvato: Registrazione 1
