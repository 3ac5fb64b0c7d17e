# A list of new parties that doesn't say whose they are: a hasty key brings none in.
today 31/03/2026
begin in counter
make file ditte.csv: Codice|Ragione sociale;901|Ferramenta Blu;902|Gomme Verdi
choose Manutenzione > Importa…
pick Archivio: Clienti e fornitori
file ~/ditte.csv
press Importa
press Avvia
see Che cosa sono?
keys Return
see Schede importate: 0, Errori: 0
keys Return
file ~/ditte.csv
press Importa
press Avvia
keys Escape
see Schede importate: 0, Errori: 0
keys Return
file ~/ditte.csv
press Importa
press Avvia
press Fornitori
see Schede importate: 2, Errori: 0
keys Return

# One list may have both, and say it of each. Where it says only F, that may be anything.
make file anagrafiche.txt: Codice|Tipo|Ragione sociale;1|C|Allevamento del Po;1|F|Mangimi Adda;2|Cliente|Canile Gambara
file ~/anagrafiche.txt
press Importa
press Avvia
see Schede importate: 3, Errori: 0
keys Return
make file persone.txt: Codice|Tipo|Ragione sociale;31|F|Anna Galli
file ~/persone.txt
press Importa
see Norvo non conosce queste colonne del file: Tipo
keys Escape
choose Archivi > Chiudi tutte le finestre
choose Archivi > Clienti e fornitori
open Mangimi Adda
see Fornitore
see F00
close
open Canile Gambara
see C00
