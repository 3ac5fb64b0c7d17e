# Two desks load the same delivery without its number, or move the same goods: the second one is asked. Who loads the same again at his own desk knows it.
today 31/03/2026
steps load
    choose Magazzino > Movimenti di magazzino
    keys Ctrl+N
    fill Causale: ACQ
    fill Cliente/fornitore: F00005
    fill-cell 1 Articolo: MAC
    fill-cell 1 Quantità: #
steps transfer
    choose Magazzino > Movimenti di magazzino
    keys Ctrl+N
    pick Tipo: Tra depositi
    fill Causale: VIS
    fill Dal deposito: 01
    fill Al deposito: 05
    fill-cell 1 Articolo: TAZ
    fill-cell 1 Quantità: 5
    keys Ctrl+S
begin in counter
open the network
at anna
start --client
press È la stessa
do load: 10
at server
do load: 10
keys Ctrl+S
see Salvato: Carico 2
do load: 10
keys Ctrl+S
see Salvato: Carico 3
at anna
keys Ctrl+S
see La stessa merce è già nel movimento 2, dello stesso giorno
keys Return
fill-cell 1 Quantità: 4
keys Ctrl+S
see Salvato: Carico 4
at server
do transfer
see Salvato: Trasferimento 5
at anna
do transfer
see La stessa merce è già nel movimento 5, dello stesso giorno
