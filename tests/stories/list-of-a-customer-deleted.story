# A price list that customers have says so when it is deleted: no document of theirs could be saved.
today 31/03/2026
begin in counter
choose Vendite > Listini
keys Ctrl+N
fill Numero: 5
fill Descrizione: Fiera
keys Ctrl+S Escape
close
choose Archivi > Clienti e fornitori
open Gabbiano
press Modifica
press Condizioni
fill Listino: 5
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre
choose Vendite > Listini
press Elimina
see Ci sono clienti con questo listino
press Annulla
rows 1
close

choose Archivi > Clienti e fornitori
open Gabbiano
press Modifica
press Condizioni
fill Listino:
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre
choose Vendite > Listini
press Elimina
not see Ci sono clienti
press Elimina
rows 0
