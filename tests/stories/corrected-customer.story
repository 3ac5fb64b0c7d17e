# Another customer is typed over an order's, by a slip: who thinks better of it has the document as it was.
today 12/03/2026
begin in counter
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: FT
fill Cliente: C00003
fill Da ordine n.: 1
see L'ordine è di un altro cliente
keys Return
cell 1 Articolo:
field Da ordine n.:
keys Escape
press Abbandona
keys Ctrl+N
fill Tipo: FT
fill Da ordine n.: 1
caret 1 Quantità
picture caret-after-order
fill Sconto: 5
picture vat-summary
fill Cliente: C00003
see L'ordine è di un altro cliente, e risulta evaso anche se la merce va a questo
press Annulla
picture customer-refused
type C00001
keys Tab
field Cliente: C00001
press Cliente
field Ragione sociale: Bar Aurora
field Partita IVA: 09235810349
press Righe
keys F9 Return Return Escape

# Once it is confirmed, the books have its payment.
press Modifica
grey Pagamento
grey Sconto
picture confirmed-in-change
press Spese e acconti
grey Caparra
grey Trasporto
grey Contrassegno
grey Numero interno
press Righe
keys Escape Escape

# A template is for the kind of document, not for its day and number.
choose Modifica > Scheda modello…
fill Tipo: DT
fill Sconto: 3
keys Ctrl+S
quit
today 13/03/2026
start again COUNTER
choose Vendite > Documenti di vendita
keys Ctrl+N
field Numero: 2
choose Modifica > Riempi dal modello
field Tipo: DT
field Numero: 1
field Data: 13/03/2026
field Sconto: 3
fill Cliente: C00001
field Sconto: 3
choose Archivi > Chiudi tutte le finestre
press Abbandona

# Its customer has the address that his card has today; another name is said.
choose Vendite > Documenti di vendita
choose Modifica > Scheda modello…
fill Cliente: C00003
keys Ctrl+S
close
choose Archivi > Clienti e fornitori
open Comune
press Modifica
fill Indirizzo: Via Nuova 9
keys Ctrl+S
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
keys Ctrl+N
choose Modifica > Riempi dal modello
press Cliente
field Indirizzo: Via Nuova 9
choose Archivi > Chiudi tutte le finestre
choose Archivi > Clienti e fornitori
open Comune
press Modifica
fill Ragione sociale: Unione Valfonda
keys Ctrl+S
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
keys Ctrl+N
choose Modifica > Riempi dal modello
see Il nome è quello della scheda modello
quit
