# Two desks load the same new lot with two expiries: the second one reads which of them its card has.
today 31/03/2026
steps load
    choose Magazzino > Movimenti di magazzino
    keys Ctrl+N
    fill Causale: ACQ
    fill-cell 1 Articolo: CAF
    fill-cell 1 Quantità: 10
    press Lotti…
    fill-cell 1 Lotto o matricola: L1
    fill-cell 1 Quantità: 10
    fill-cell 1 Scadenza: #
    keys Ctrl+S
begin in stockroom
open the network
at anna
start --client
press È la stessa
do load: 30/06/2026
at server
do load: 31/12/2026
keys Ctrl+S
see Salvato: Carico 1
at anna
seconds pass 1
keys Ctrl+S
see Le date di un lotto esistente non si cambiano qui
see già in archivio: Lotto L1, scade il 31/12/2026
picture lot-loaded-by-two
keys Ctrl+S
see Salvato: Carico 2
