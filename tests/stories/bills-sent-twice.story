# Who makes a bank file of bills while a colleague sends the same ones hears that the bank may get them twice.
today 31/03/2026
begin in billed
open the network
at anna
start --client
press È la stessa
choose Vendite > Effetti e file RiBa
pick Stampa: File RiBa
file ~/anna.txt
press Stampa
press Avvia
see Vuoi segnare

at server
choose Vendite > Effetti e file RiBa
pick Stampa: File RiBa
file ~/riba.txt
press Stampa
press Avvia
press Segna

at anna
press Segna
see Nel frattempo un altro utente li ha già segnati: 1, 2.
