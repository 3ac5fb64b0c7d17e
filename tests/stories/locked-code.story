# Who clicks at the code of a saved card reads that it stays, and what he types next goes into no other field.
today 31/03/2026
begin in counter
choose Magazzino > Articoli
open MAC
press Modifica
focus Descrizione
type Macinino
click Codice
see Il codice di una scheda salvata non si cambia
picture locked-code
type NUOVO
not see NUOVO
keys Return
focus Descrizione
keys Ctrl+S
see Salvato
field Descrizione: Macinino
press Modifica
focus Descrizione

# The second unit says whether there is anything to hold
grey Che contiene
fill Seconda unità: SC
focus Che contiene
fill Che contiene: 12
fill Seconda unità:
grey Che contiene
field Che contiene: 1

# Also from the rows of a card
keys Escape
press Abbandona
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Articoli
open BAR
press Modifica
to-cell 1 Quantità
click Codice
see Il codice di una scheda salvata non si cambia
type 77
cell 1 Quantità: 2
picture locked-code-of-kit
