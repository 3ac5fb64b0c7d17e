# An order in dollars was typed before their rate: once that stands among the currencies, the order has it.
today 31/03/2026
begin in counter
choose Archivi > Clienti e fornitori
open Hotel Gabbiano
press Modifica
press Condizioni
fill Valuta: US
keys Ctrl+S
choose Archivi > Chiudi tutte le finestre
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 2
fill-cell 1 Prezzo: 200
fill-cell 2 Articolo: TAZ
fill-cell 2 Quantità: 10
keys F9
see Manca il cambio della valuta
keys Return
choose Archivi > Chiudi tutte le finestre
choose Contabilità > Valute
open Dollaro USA
press Modifica
fill Cambio in euro: 1,25
keys Ctrl+S
close
choose Ordini > Ordini clienti
open Gabbiano
keys F9 Return Escape
see Confermato
cell 1 Prezzo: 200,00
cell 2 Prezzo: 28,13
press Cliente
field Cambio: 1,250000
choose Archivi > Chiudi tutte le finestre

# One that was open all the time has it as soon as it is confirmed.
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00002
press Cliente
fill Valuta: GB
press Righe
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 10
choose Contabilità > Valute
open Sterlina
press Modifica
fill Cambio in euro: 0,8
keys Ctrl+S
close
close
keys F9 Return Escape
see Confermato
cell 1 Prezzo: 18,00
