# March is settled in two steps, its declaration is printed, and the windows go away together
today 31/03/2026
begin in booked
choose Contabilità > Liquidazione IVA periodica
pick Stampa definitiva: Sì
pick Prospetto: Dichiarazione periodica
field Stampa definitiva: No
picture vat-declaration-panel
press Stampa
press Avvia
picture of page vat-declaration
printed Importo da versare | 1 0 5 , 7 9
choose Archivi > Chiudi tutte le finestre

choose Contabilità > Calcolo della liquidazione IVA
picture vat-calculation-panel
pick Calcolo definitivo: Sì
press Calcola
keys Shift+Ctrl+Return
press OK
press Registra
printed IVA da versare | 105,79
press Chiudi
field Liquidata fino al: 31/03/2026
field Liquida fino al: 30/04/2026
fill Credito da usare: 1
see Il credito usato supera quello disponibile
picture vat-credit-refused
keys Escape

choose Contabilità > Stampa di una liquidazione registrata
field Dal: 01/01/2026
picture vat-stored-panel
pick Stampa definitiva: Sì
press Stampa
keys Shift+Ctrl+Return
press OK
press Registra
printed IVA da versare | 105,79
choose Archivi > Chiudi tutte le finestre

# It can't be taken back: its period is closed
choose Contabilità > Liquidazioni IVA
press Elimina
see Così cambierebbe l'IVA di un periodo già liquidato
picture vat-settlement-stays
keys Return
choose Contabilità > Riepiloghi IVA
keys Return
press Modifica
see La liquidazione è già stampata in definitivo
picture vat-totals-stay
choose Archivi > Chiudi tutte le finestre

choose Contabilità > Stampa dei registri IVA
picture vat-register-panel
press Stampa
press Avvia
choose Archivi > Chiudi tutte le finestre
choose Contabilità > Liquidazione IVA annuale
field Anno IVA: 2026
picture vat-year-panel
press Stampa
press Avvia
printed Saldo da versare | 0,00
