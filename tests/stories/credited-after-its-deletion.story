# A colleague deletes the invoice while its credit note is being written: its cups are back already, and come back once.
today 20/03/2026
begin in counter
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: FT
fill Cliente: C00002
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 6
keys F9 Return Return Escape
see Confermato
choose Archivi > Chiudi tutte le finestre
open the network
at anna
start --client
press È la stessa
choose Vendite > Documenti di vendita
open FT 1
keys Ctrl+D
fill Tipo: NC
cell 1 Quantità: 6
at server
choose Vendite > Documenti di vendita
keys End
press Elimina
see È già in contabilità
press Elimina
not see FT 1
at anna
seconds pass 5
keys Ctrl+S
see qualcuno ha eliminato la fattura 1: se aveva scaricato la merce, questa è già tornata in magazzino
picture credited-after-its-deletion
press Annulla
not see Salvato
