# The supplier of ordered goods is emptied by slip while their load is corrected. It was saved, and his purchases lacked it.
today 31/03/2026
begin in stockroom
choose Magazzino > Movimenti di magazzino
keys Ctrl+N
fill Causale: ACQ
fill Da ordine n.: 1
keys Ctrl+S
see Salvato
keys Escape
open ACQ
press Modifica
fill Cliente/fornitore:
keys Ctrl+S
see Questo campo è obbligatorio
focus Cliente/fornitore
fill Cliente/fornitore: F00004
keys Ctrl+S
see Salvato
