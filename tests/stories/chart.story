# The chart of accounts: a new ledger group down to a sub-account; an account's totals and its ledger card
today 31/03/2026
begin in booked
choose Manutenzione > Impostazioni dell'azienda
pick Metti da solo i punti nei codici dei conti: sì
press Salva
keys Escape
choose Contabilità > Piano dei conti
picture chart-list
press Nuovo
keys Ctrl+1
fill Codice: 77.01
see è di un altro livello
fill Codice: 77
fill Descrizione: Prove
press Salva
keys Ctrl+3
fill Codice: 77.01.001
see Manca il livello superiore
fill Codice: 3103009
field Voce di bilancio: 60.10.05.05
fill Codice: 1401009
field Codice: 14.01.009
field Mastro: Disponibilità liquide
field Conto: Banche e posta
fill Descrizione: Terza banca
fill Voce di bilancio: 10.15.20
see non si possono collegare conti
fill Voce di bilancio: 10.15.20.05
press Salva
see Salvato
keys Escape
close

choose Contabilità > Piano dei conti
type 14.01.001
keys Return
field Dare: 1.364,39
field Saldo: 364,39
picture account
press Partitario
printed Totale 14.01.001 | 1.364,39 | 1.000,00 | 364,39
picture of page ledger-card
close
keys Ctrl+D
field Dare:
