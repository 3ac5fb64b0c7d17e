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
keys Ctrl+S

# They are booked on the account of the other side, also when that is corrected.
fill-cell 1 Conto dare: 30.01.001
keys Ctrl+K
cell 1 Centro: SEDE
cell 1 Conto: 30.01.001
keys Ctrl+S
fill-cell 1 Conto dare: 31.02.005
keys Ctrl+S
see Salvato: Registrazione 1

# What was booked before an account was marked is found, and nothing that has its centres or can't have any.
choose Contabilità > Piano dei conti
steps mark account
    type #
    open #
    press Modifica
    pick Centri di costo: Sì
    keys Ctrl+S
    keys Escape
do mark account: 30.01.001
do mark account: 40.01.001
do mark account: 40.01.003
choose Archivi > Chiudi tutte le finestre
choose Contabilità > Prima nota
keys Ctrl+N Ctrl+2
fill Data: 05/03/2026
fill Causale: FV
fill Cliente/fornitore: C00001
fill Documento n.: 1
fill-cell 1 Conto: 40.01.001
fill-cell 1 Imponibile: 70
fill-cell 1 Aliquota: 22
keys Ctrl+S
see Salvato: Registrazione 2
close
keys Ctrl+N Ctrl+5
fill Data: 25/03/2026
keys Return
type CORV
keys Return
type 300
keys Ctrl+S
see Salvato: Registrazione 3
close
keys Ctrl+N Ctrl+2
type 25/03/2026
keys Return
type FA
keys Return
type F00004
keys Return
type 214
keys Return Return
type-rows 1: 30.01.001 | 1000 | 22
type-rows 2: 30.01.002 | 50 | 22
cell 1 CdC: *
keys Ctrl+S
see Salvato
type 25/03/2026
keys Return
type FV
keys Return
type C00001
keys Return
type 2
keys Return Return
type-rows 1: 40.01.001 | 300 | 22
cell 1 CdC: *
keys Ctrl+S
see Salvato: Registrazione 5
choose Archivi > Chiudi tutte le finestre
choose Manutenzione > Riparazioni > Righe senza centro di costo
press Avvia
printed Nessun movimento Centro di costo mancante - tutto OK
choose Archivi > Chiudi tutte le finestre
choose Contabilità > Piano dei conti
do mark account: 30.01.002
choose Archivi > Chiudi tutte le finestre
choose Manutenzione > Riparazioni > Righe senza centro di costo
press Avvia
printed Movimento Centro di costo non trovato PN num. 4 riga 2 (dare)
not printed Movimento Centro di costo non trovato PN num. 4 riga 1 (dare)
choose Archivi > Chiudi tutte le finestre
choose Manutenzione > Impostazioni dell'azienda
pick Solo sui conti segnati: No
press Salva
keys Escape
choose Manutenzione > Riparazioni > Righe senza centro di costo
press Avvia
printed Movimento Centro di costo non trovato PN num. 1 riga 1 (dare)
