# The address typed on an order goes with it into its documents, though the customer's card has another.
today 12/03/2026
begin in counter
choose Ordini > Ordini clienti
open Bar Aurora
press Modifica
press Cliente
fill Indirizzo: Cantiere di via Po 5
keys Ctrl+S
see Salvato
close
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Da ordine n.: 1
keys Return
press Cliente
field Indirizzo: Cantiere di via Po 5
keys Escape
press Abbandona
quit
