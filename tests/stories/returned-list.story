# A list of articles comes back with one line changed. At the desk a price was corrected meanwhile, and an article deleted.
today 31/03/2026
begin in counter
choose Magazzino > Articoli
keys Ctrl+N
fill Codice: BIC
fill Descrizione: Bicchieri
keys Ctrl+S Escape
choose Manutenzione > Esporta…
pick Archivio: Articoli
file ~/articoli.txt
press Esporta
press Avvia
see Schede esportate
keys Return
close

choose Magazzino > Articoli
open TAZ
press Modifica
fill Prezzo: 11
keys Ctrl+S Escape
open BIC
press Chiudi
press Elimina
press Elimina
not see Bicchieri
close

change file articoli.txt: Macinacaffè => Macinacaffè da banco
choose Manutenzione > Importa…
pick Archivio: Articoli
file ~/articoli.txt
press Importa
press Avvia
see Schede cambiate qui nel frattempo, e non nel file: 1 (TAZ)
keys Return
see Queste schede del file sono state eliminate qui nel frattempo: BIC.
picture returned-list
keys Return
see Schede importate: 1, Errori: 0
see Cambiate qui nel frattempo, e non nel file: 1. Restano come sono qui.
see Eliminate qui nel frattempo: 1. Restano eliminate
picture returned-list-told
keys Return
close
choose Magazzino > Articoli
see Macinacaffè da banco
not see Bicchieri
open TAZ
field Prezzo: 11,00
quit
