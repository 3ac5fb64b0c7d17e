# Who invoices every day makes the month's invoices in the first days of the next one: their VAT belongs to the month of the deliveries.
today 31/03/2026
begin in counter
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: DT
fill Cliente: C00001
fill Data: 20/03/2026
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
keys F9 Return Return Escape
see Da fatturare
quit

today 03/04/2026
start again COUNTER
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: FT
fill Cliente: C00002
fill Data: 02/04/2026
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 2
keys F9 Return Return Escape
see Confermato
choose Archivi > Chiudi tutte le finestre
choose Vendite > Fatturazione differita e stampa in serie
field Data delle fatture: 03/04/2026
fill Data delle fatture: 31/03/2026
press Stampa
see Usa la data del 02/04/2026
picture last-month-refused
keys Return
fill Data delle fatture: 02/04/2026
press Stampa
press Avvia
see si contano dal 02/04/2026
see liquidazione al 31/03/2026
picture last-month-question
press Crea le fatture
keys Return

choose Archivi > Chiudi tutte le finestre
choose Contabilità > Liquidazione IVA periodica
field Liquida fino al: 31/03/2026
pick Stampa definitiva: Sì
press Stampa
keys Shift+Ctrl+Return
press OK
press Registra
printed IVA di fatture registrate il mese dopo, compresa | 41,80
printed IVA da versare | 41,80
picture of page last-month-settlement
press Chiudi
field Liquida fino al: 30/04/2026
press Stampa
press Avvia
printed IVA di fatture già liquidate il mese prima, esclusa | 41,80
printed IVA da versare | 83,60
press Chiudi

# Its entry is as closed as March is, and April pays for the rest.
choose Archivi > Chiudi tutte le finestre
choose Contabilità > Prima nota
open FV 2
press Altri dati
field Competenza IVA: 31/03/2026
picture last-month-entry
choose Archivi > Chiudi tutte le finestre
choose Contabilità > Stampa dei registri IVA
pick Registro: V1 Fatture di vendita
fill al: 30/04/2026
press Stampa
press Avvia
printed Bar Aurora | Comp. 31/03/26
picture of page last-month-register
