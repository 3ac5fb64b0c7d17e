# The trial balance and the schedules at the end of March
today 31/03/2026
begin in booked
choose Contabilità > Bilancio di verifica
picture trial-balance-panel
press Stampa
press Avvia
printed Clienti | 2.341,54
printed Banca | 364,39
printed IVA sugli acquisti | 358,69
printed IVA in scissione dei pagamenti | 125,40
printed Acquisti di merci | 2.160,00
printed Spese auto | 353,64
printed Fornitori | 1.872,33
printed IVA sulle vendite | 589,88
printed Vendite di merci | 3.226,45
printed Rimborso trasporti | 15,00
printed Totale generale | 5.703,66 | 5.703,66
not printed Sbilancio
picture of page trial-balance
close
pick Saldi: Fino a una data
pick Elenca: Clienti
press Stampa
press Avvia
printed Saldo | 2.341,54
close
close

# F4 opens the archive that has what was typed
choose Contabilità > Partitari
type C000
keys F4
see Bar Aurora
keys Return Tab
press Stampa
press Avvia
printed Totale C00001 | 1.969,73 | 0,00 | 1.969,73
close
close

choose Contabilità > Scadenzari e partite
picture schedules-panel
press Stampa
press Avvia
printed 30/04/2026 | 3 | 984,87
printed 31/05/2026 | 3 | 984,86
printed 17/03/2026 | 1/NC | -198,19
printed 19/04/2026 | 2 | 570,00
printed Totale generale | -198,19 | 2.539,73 | 2.341,54
picture of page schedule
close
fill Prospetto: scadenzario f
field Prospetto: Scadenzario fornitori
press Stampa
press Avvia
printed 30/04/2026 | 214 | 1.491,20
printed 06/04/2026 | 88 | 381,13
printed Totale generale | 1.872,33
close
close

choose Archivi > Clienti e fornitori
open Bar Aurora
press Scadenzario
printed Totale generale | 1.969,73
