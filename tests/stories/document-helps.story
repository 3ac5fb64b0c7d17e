# A receipt becomes an invoice that moves no goods; another customer's class prices the rows again.
today 12/03/2026
begin in shop
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Cliente: C00002
keys F5
fill Numero dello scontrino: 8
press Cerca
cell 1 Descrizione: Scontrino n.8 del 12/03/26 (Cassa 1)
cell 2 Prezzo: 20,00
cell 1 Dopo: 70
field Totale: 48,80
keys F9 Return Return Escape
see Confermato

keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 6
to-cell 1 Articolo
cell 1 Dopo: 0
press Spese e acconti
fill Interessi:
focus Numero interno
keys F4
row 1: FT 1 Hotel Gabbiano 48,80
keys Return Tab
# The invoice of the receipt, taken as an advance. What he has paid is no other customer's.
field Numero interno: 1
field Con IVA: 48,80
see Acc.
picture document-expenses
press Righe
fill Cliente: C00003
press Ricalcola
cell 1 Prezzo: 150,00
field Totale: 1.098,00
to-cell 1 Articolo
keys F7
picture document-description
keys Escape
press Spese e acconti
field Con IVA:
fill Numero interno: 1
see di questo cliente
fill Numero interno:
press Cliente
picture document-customer
press Riferimenti
field Numero interno: 2
picture document-references
keys Escape
press Abbandona
close

# An order names it, too.
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 6
press Spese e acconti
fill Contrassegno:
focus Numero interno
keys F4
row 1: FT 1 Hotel Gabbiano 48,80
keys Return Tab
field Numero interno: 1
field Con IVA: 48,80
picture order-expenses
