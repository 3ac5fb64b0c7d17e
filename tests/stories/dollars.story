# A customer pays in dollars: prices and charges follow the currency, the books stay in euro.
today 12/03/2026
begin in counter
choose Contabilità > Valute
open Dollaro USA
press Modifica
fill Cambio in euro: 1,25
keys Ctrl+S
close
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 2
fill-cell 1 Sconto: =10
press Spese e acconti
fill Trasporto: 8
press Cliente
fill Valuta: US
see Il documento passa da Euro a Dollaro USA
keys Return
fill Cambio: 1,2
see Il cambio del documento passa da 1,25 a 1,2
keys Return
press Spese e acconti
field Trasporto: 10,00
press Righe
cell 1 Prezzo: 237,50
cell 1 Sconto: =12,50
field Totale: 561,20
keys F9 Return Return
printed MAC | 237,50 | 12,50 USD | 450,00
printed Cambio: 1 € = 1,2 USD
printed Totale | 561,20 USD
printed IVA in euro | 84,33
keys Escape
keys Escape
row 1: Hotel Gabbiano 561,20 USD
close
choose Contabilità > Prima nota
open Hotel Gabbiano
field Totale: 467,66
close
choose Vendite > Documenti di vendita
open Hotel Gabbiano
keys Ctrl+D
fill Tipo: NC
fill-cell 1 Quantità: 1
keys F9 Return Return
choose Archivi > Chiudi tutte le finestre
choose Contabilità > Scadenzari e partite
pick Prospetto: Solleciti
fill al: 31/12/2026
press Stampa
press Avvia
printed 467,66 | 467,66 | 467,66
printed Da pagare in valuta: 561,20 USD
close
close
choose Contabilità > Prima nota
keys Ctrl+N
fill Causale: INC
fill-cell 1 Conto dare: 14.01.001
fill-cell 1 Conto avere: C00002
fill-cell 1 Dare: 233,83
fill-cell 1 Avere: 233,83
fill-cell 1 Partita: 261
keys Ctrl+S
choose Archivi > Chiudi tutte le finestre
choose Contabilità > Scadenzari e partite
pick Prospetto: Solleciti
fill al: 31/12/2026
press Stampa
press Avvia
printed Da pagare in valuta: 280,60 USD
close
pick Prospetto: Estratto conto clienti
press Stampa
press Avvia
printed Totale in valuta: -274,50 USD
choose Archivi > Chiudi tutte le finestre

# Dollars that were typed stay with another customer.
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: FT
fill Cliente: C00002
press Cliente
fill Valuta: US
fill Cambio: 1,2
press Righe
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
cell 1 Prezzo: 228,00
fill Cliente: C00003
cell 1 Prezzo: 228,00
press Cliente
field Cambio: 1,200000
fill Valuta:
see Il documento passa da Dollaro USA a Euro
press Ricalcola
press Righe
cell 1 Prezzo: 190,00
press Cliente
fill Valuta: US
see Il documento passa da Euro a Dollaro USA
keys Escape
press Righe
cell 1 Prezzo: 190,00
keys Escape
press Abbandona
close

# The print of a batch adds up dollars and euro, and says which is which.
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00002
press Cliente
fill Valuta: US
press Righe
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 2
keys F9 Return Escape
choose Archivi > Chiudi tutte le finestre
choose Ordini > Evasione degli ordini
press Evadi
press Avvia
printed Totale documento USD | 475,00
printed Totale generale € | 2.285,00
choose Archivi > Chiudi tutte le finestre

# Entries may still come until the month is over: a definitive register ends before it.
choose Contabilità > Stampa dei registri IVA
field al: 31/03/2026
pick Stampa definitiva: Sì
field al: 28/02/2026
kill
