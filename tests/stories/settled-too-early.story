# In the middle of May only April can be settled for good, or the first quarter: the days to come still take entries.
today 16/05/2026
begin in booked
choose Contabilità > Calcolo della liquidazione IVA
field Liquida fino al: 31/03/2026
fill Liquida fino al: 31/05/2026
pick Calcolo definitivo: Sì
field Liquida fino al: 30/04/2026
fill Liquida fino al: 31/12/2026
see Il periodo non è ancora finito
choose Archivi > Chiudi tutte le finestre

choose Manutenzione > Aziende
keys Return
press Modifica
pick Liquidazione IVA: Trimestrale
keys Ctrl+S
choose Archivi > Chiudi tutte le finestre
choose Contabilità > Liquidazione IVA periodica
field Liquida fino al: 31/03/2026
fill Liquida fino al: 30/06/2026
pick Stampa definitiva: Sì
field Liquida fino al: 31/03/2026
press Stampa
keys Shift+Ctrl+Return
press OK
press Registra
press Chiudi
field Liquida fino al: 30/06/2026
pick Stampa definitiva: Sì
press Stampa
see Il periodo non è ancora finito
