# Goods come back whose receipt the bank has already: it collects all of it, and who credits them hears so. He has
# it recalled, and writes another one for the rest.
steps sell
    choose Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: #
    fill Cliente: C00001
    fill Pagamento: RB30FM
    fill-cell 1 Articolo: MAC
steps pieces
    fill-cell 1 Quantità: #
    keys F9 Return
    see confermi?
steps send
    choose Vendite > Effetti e file RiBa
    pick Stampa: File RiBa
    file ~/riba.txt
    press Stampa
    press Avvia
steps close
    choose Archivi > Chiudi tutte le finestre
today 10/03/2026
begin in counter
do sell: FT
do pieces: 3
keys Return Escape
do close
do sell: NC
do pieces: 1
not see La banca
keys Escape
do close
do send
press Segna
do close
choose Vendite > Documenti di vendita
open Da confermare
keys F9 Return
see se non li fai richiamare, 231,80 restano a suo credito
picture credited-at-bank
keys Escape
do close

# An invoice that the bank hasn't got pays for them.
do sell: FT
do pieces: 2
keys Return Escape
do close
choose Vendite > Documenti di vendita
open Da confermare
keys F9 Return
see confermi?
not see La banca
keys Return Escape
see Confermato
do close

# What came back pays for the part of the recalled one that nobody asks for any more.
choose Vendite > Effetti
open 695,40
press Insoluto
press Segna insoluto
keys Return Ctrl+D
fill-cell 1 Rata: 463,60
keys Ctrl+S
see Salvato
do close
do send
printed Totale degli effetti: 2 | 927,20
