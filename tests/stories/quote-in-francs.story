# A quote in a currency that has no rate yet: what is typed is in francs, and none leaves the firm before its
# other prices are, too.
today 31/03/2026
begin in counter
choose Archivi > Clienti e fornitori
open Gabbiano
press Modifica
press Condizioni
fill Valuta: CH
keys Ctrl+S
choose Archivi > Chiudi tutte le finestre
choose Vendite > Preventivi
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
press Modifica
press Cliente
fill Cambio: 0,8
press Righe
cell 1 Prezzo: 200,00
cell 2 Prezzo: 18,00
keys F9
press Avvia
printed Totale | 707,60 CHF
