# Who changes a bill while a colleague sends it to the bank is asked before it is saved.
today 31/03/2026
begin in billed
open the network
at anna
start --client
press È la stessa
choose Vendite > Effetti
open 984,87
press Modifica
fill Scadenza: 15/05/2026

at server
choose Vendite > Effetti e file RiBa
pick Stampa: File RiBa
file ~/riba.txt
press Stampa
press Avvia
press Segna

at anna
keys Ctrl+S
see è stato segnato come inviato alla banca
keys Escape
field Scadenza: 15/05/2026
fill Scadenza: 30/04/2026
keys Ctrl+S
see Salvato
see Definitivo
