# An order in dollars fetched into an invoice that begins with the customer makes it an invoice in dollars.
today 12/03/2026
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
press Cliente
fill Valuta: US
press Righe
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 2
keys F9 Return Escape
see Confermato
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Cliente: C00002
press Spese e acconti
fill Trasporto: 8
press Righe
fill Da ordine n.: 1
cell 1 Articolo: MAC
cell 1 Prezzo: 237,50
press Cliente
field Valuta: US
field Cambio: 1,250000
press Spese e acconti
field Trasporto: 10,00
