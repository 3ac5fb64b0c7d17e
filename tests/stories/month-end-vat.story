# The VAT registers and the settlement at the end of March
today 31/03/2026
begin in booked
choose Contabilità > Stampa dei registri IVA
picture vat-register-panel
press Stampa
press Avvia
picture of page vat-register
printed 10 | 1.200,00 | 120,00
printed 22 | 960,00 | 211,20
printed 22D4 | 312,40 | 27,49 | 41,24
printed Totale | 2.472,40 | 358,69 | 41,24
press Chiudi
pick Registro: V1 Fatture di vendita
press Stampa
press Avvia
printed 10 | 1.027,00 | 102,70
printed 22 | 1.644,45 | 361,78
printed 22 | Scissione dei pagamenti | 570,00 | 125,40
printed Totale | 3.241,45 | 589,88
press Chiudi
close

choose Contabilità > Liquidazione IVA periodica
field Liquida fino al: 31/03/2026
picture vat-settlement-panel
press Stampa
press Avvia
picture of page vat-settlement
printed IVA esigibile | 464,48
printed IVA detratta | 358,69
printed IVA da versare | 105,79
