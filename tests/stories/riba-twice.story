# Two colleagues make the bank's file of the same receipts at once: they leave in one of them.
today 31/03/2026
begin in billed
open the network
at anna
start --client
press È la stessa
choose Vendite > Effetti e file RiBa
pick Stampa: File RiBa
file ~/hers.txt
press Stampa
press Avvia
see hers.txt. Vuoi segnare come definitivi gli effetti inviati alla banca?
at server
choose Vendite > Effetti e file RiBa
pick Stampa: File RiBa
file ~/ours.txt
press Stampa
press Avvia
press Segna
at anna
press Segna
see ha già mandato alla banca gli effetti 1, 2
see l'ho eliminato
picture riba-twice
press OK
quit
