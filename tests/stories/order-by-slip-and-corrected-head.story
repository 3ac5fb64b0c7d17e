# The clerk's hand slips over an ordered article, and something else changes before he types the right one again.
today 31/03/2026
begin in counter
choose Contabilità > Valute
open Dollaro USA
press Modifica
fill Cambio in euro: 1,25
keys Ctrl+S
close
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 2
fill-cell 1 Prezzo: 150
press Spese e acconti
fill Imballo: 7
fill Trasporto: 20
keys F9 Return Escape
choose Archivi > Chiudi tutte le finestre
choose Ordini > Ordini clienti
open Gabbiano
keys F6
press Evadi
fill Tipo: FT
fill-cell 2 Articolo: TAZ
fill-cell 2 Quantità: 1

# The order's expenses go and come with its goods; what was typed stays
press Spese e acconti
fill Imballo: 0
press Righe
fill-cell 1 Articolo: ZUC
press Spese e acconti
field Trasporto:
press Righe
fill-cell 1 Articolo: MAC
cell 1 Quantità: 2
press Spese e acconti
field Imballo:
field Trasporto: 20,00
press Righe

# Another customer has ordered nothing
fill-cell 1 Articolo: ZUC
fill Cliente: C00003
fill-cell 1 Articolo: MAC
cell 1 Quantità:
cell 1 Prezzo: 190,00
fill-cell 1 Articolo: ZUC
fill Cliente: C00002

# In another currency the ordered price would be another one
press Cliente
fill Valuta: US
keys Return
press Righe
fill-cell 1 Articolo: MAC
cell 1 Prezzo: 237,50
fill-cell 1 Articolo: ZUC
press Cliente
fill Valuta:
keys Return
press Righe

# The order has come in by its number meanwhile
fill Da ordine n.: 1
keys Return
cell 3 Quantità: 2
cell 3 Prezzo: 150,00
fill-cell 1 Articolo: MAC
cell 1 Quantità:
cell 1 Prezzo: 190,00
choose Archivi > Chiudi tutte le finestre
press Abbandona

# His own code again, another customer by a slip, and back: the order's transport is there again, and one that was typed stays
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: FT
fill Cliente: C00002
fill Da ordine n.: 1
fill Cliente: C00002
press Spese e acconti
field Trasporto: 20,00
press Righe
fill Cliente: C00003
press Continua
fill Cliente: C00002
press Spese e acconti
field Trasporto: 20,00
fill Trasporto: 60
press Righe
fill Cliente: C00003
press Continua
fill Cliente: C00002
press Spese e acconti
field Trasporto: 60,00
choose Archivi > Chiudi tutte le finestre
press Abbandona

# What another customer has ordered goes to this one: while his code is typed anew, his terms stay
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00003
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 1
keys F9 Return Escape
see Confermato
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Cliente: C00002
field Pagamento: BB
fill Da ordine n.: 2
press Continua
cell 1 Articolo: TAZ
fill Cliente:
field Pagamento: BB
