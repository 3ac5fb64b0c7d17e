# Letters don't wait for the server: whom a code stands for is asked in a pause, or as soon as it was chosen.
begin in counter
make file clienti.txt: Codice|Ragione sociale
add lines clienti.txt 300: C9#|Officina #
choose Manutenzione > Importa…
pick Archivio: Clienti e fornitori
file ~/clienti.txt
press Importa
press Avvia
see Schede importate: 300
keys Return
close
open the network
at anna
start --client
press È la stessa
choose Vendite > Documenti di vendita
keys Ctrl+N
round trips 0: type C00002
not see Hotel Gabbiano
seconds pass 1
see Hotel Gabbiano
keys Ctrl+A
type C00001
keys F4 Return
see Bar Aurora
to-cell 1 Articolo
type 0984711
round trips 8: keys Return
see Nessun articolo
keys Ctrl+A
round trips 0: type MAC
keys Return
round trips 0: type 4
keys Return
round trips 4: keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre

# Where a supplier is wanted, no customer of that name is read.
choose Ordini > Ordini a fornitori
keys Ctrl+N F4 Down
round trips 15: type Off
keys Return
field Fornitore: F00005
fill Fornitore:
keys Shift+Tab F4
type Officina
round trips 6: keys Return
rows 1
keys Escape Escape
press Abbandona
quit
at server
quit
