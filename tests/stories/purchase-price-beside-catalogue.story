# Purchase prices rise. Who orders goods by the catalogue, less a discount, hears that their orders stay as they were.
today 31/03/2026
begin in moved
steps buys
    open #
    press Modifica
    press Acquisto
    fill Fornitore: F00004
choose Magazzino > Articoli
do buys: Macina
fill Prezzo di acquisto: 100
press Salva
close
do buys: Tazz
fill Prezzo di catalogo: 20
fill Suo sconto: 10
press Salva
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Variazione dei prezzi
pick Prezzo: Di acquisto
fill Variazione: 7
press Varia
press Avvia
see prezzo di catalogo, meno lo sconto: TAZ.
keys Return
close
choose Ordini > Ordini a fornitori
keys Ctrl+N
fill Fornitore: F00004
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
cell 1 Importo: 107,00
fill-cell 2 Articolo: TAZ
fill-cell 2 Quantità: 1
cell 2 Importo: 18,00
keys Ctrl+S
quit
