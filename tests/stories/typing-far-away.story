# Letters don't wait for the server: whom a code stands for is asked in a pause, or as soon as it was chosen.
begin in counter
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
round trips 0: type MAC
keys Return
round trips 0: type 4
keys Return
keys Ctrl+S
see Salvato
quit
at server
quit
