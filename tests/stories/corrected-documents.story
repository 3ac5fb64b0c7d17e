# A customer, a kit and the goods of a document are corrected: the card is whole before anything is asked.
today 12/03/2026
begin in counter
choose Contabilità > Valute
open Dollaro USA
press Modifica
fill Cambio in euro: 1,25
keys Ctrl+S
close
choose Archivi > Clienti e fornitori
open Hotel Gabbiano
press Modifica
press Condizioni
fill Valuta: US
keys Ctrl+S
close
choose Vendite > Classi di sconto
keys Ctrl+N
fill Cliente/fornitore: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Prezzo netto: 180
keys Ctrl+S
close

choose Vendite > Documenti di vendita
keys Ctrl+N
fill Cliente: C00003
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 2
fill Cliente: C00002
see Il documento passa da Euro a Dollaro USA
press Ricalcola
see Le condizioni sono cambiate
keys Return
see Hotel Gabbiano
see Dalla nuova scheda:
picture corrected-customer
cell 1 Prezzo: 225,00
field Totale: 549,00
press Cliente
field Valuta: US
press Righe
fill Cliente: C00003
press Ricalcola
press Ricalcola
cell 1 Prezzo: 190,00
field Totale: 463,60

# A kit that isn't wanted after all leaves the row as it was.
fill-cell 2 Articolo: TAZ
fill-cell 2 Quantità: 5
fill-cell 2 Prezzo: 19
to-cell 2 Articolo
type BAR
keys Return
see Quanti kit
press Annulla
cell 2 Articolo: TAZ
cell 2 Prezzo: 19,00
field Totale: 579,50

# What was abandoned is in no copy.
keys Ctrl+S
press Salva così
keys Escape
open Comune di Valfonda
press Modifica
fill-cell 1 Quantità: 7
keys Ctrl+D
press Abbandona
cell 1 Quantità: 2
field Totale: 579,50
keys F9
press Salva così
keys Return Return Escape
see Confermato
