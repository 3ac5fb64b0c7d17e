# A delivery note from an order, an invoice with discounts and transport, its credit note, and an invoice to a town.
today 31/03/2026
begin in counter
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: DT
fill Data: 10/03/2026
fill Da ordine n.: 1
caret 1 Quantità
type 30
keys Return
cell 2 Quantità: 30
field Totale: 1.599,15
press Conferma e stampa
press Avvia
see resta da fatturare
keys Return
printed pages 2
printed 1 del 09/03/2026
picture of page delivery-note-print
keys Escape
see DdT 1 · Bar Aurora
see Da fatturare
press Stampa
press Annulla

keys Ctrl+N
fill Cliente: C00002
fill Tipo: FT
fill Data: 12/03/2026
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 4
fill-cell 1 Sconto: 10+5
fill-cell 2 Articolo: TAZ
fill-cell 2 Quantità: 12
fill-cell 2 Sconto: /S3
fill-cell 3 Articolo: ZUC
fill-cell 3 Quantità: 10
fill-cell 3 Sconto: 5
cell 1 Importo: 649,80
cell 2 Sconto: 10+5
cell 3 Importo: 247,00
press Spese e acconti
fill Trasporto: 15
picture document-expenses
press Scadenze
picture document-due-dates
press Destinazione e trasporto
picture document-transport
press Cliente
picture document-customer
press Riferimenti
picture document-references
press Righe
to-cell 3 Quantità
field Merce: 1.127,65
see 221,74
field Totale: 1.364,39
picture sales-month-card
press Dettagli…
picture document-row-details
keys Escape
keys F9 Return Return
printed MAC | 4 | 190,00 | 10+5 | 649,80 | 22
printed Totale | 1.364,39 €
picture of page sales-month-print
keys Escape
see Confermato

keys Ctrl+N
fill Cliente: C00002
fill Tipo: NC
fill Data: 17/03/2026
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
fill-cell 1 Sconto: 10+5
field Totale: 198,19
keys F9 Return Return Escape
see Nota di credito 1/NC · Hotel Gabbiano
see Confermato

keys Ctrl+N
fill Cliente: C00003
fill Tipo: FT
fill Data: 11/03/2026
see Ci sono già documenti con una data più recente
fill Data: 19/03/2026
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 3
press Cliente
fill Causale contabile: FVSP
press Riferimenti
fill Vostro ordine: DET-41
fill Tracciabilità: CIG:Z1A2B3C4D5
press Scadenze
cell 1 Scadenza: 19/04/2026
cell 1 Importo: 570,00
field Totale: 695,40
keys F9 Return Return
printed Netto a pagare | 570,00
picture of page split-payment-print
keys Escape
see Fattura 2 · Comune di Valfonda
see Confermato

# What is left of the order is proposed, once.
keys Ctrl+N
fill Tipo: DT
press Da ordine…
picture document-orders
keys Return
cell 1 Quantità: 20
cell 2 Articolo:
fill Da ordine n.: 1
see Non c'è niente da evadere
