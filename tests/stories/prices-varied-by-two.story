# Prices go up by ten per cent, and two colleagues see to it at the same time: they go up once.
today 31/03/2026
steps vary
    choose Magazzino > Variazione dei prezzi
    pick Prezzo: Di vendita
    fill Variazione: 10
    press Varia
begin in counter
open the network
at anna
start --client
press È la stessa
do vary
at server
do vary
see Un altro utente sta variando i prezzi
keys Return
at anna
press Avvia
see Prezzi variati: 4
keys Return
at server
press Varia
see Norvo riscrive il prezzo di vendita
