# Work that is typed in words counts, too: an invoice of a delivery note's goods keeps what only it has, and charges the note's once.
today 31/03/2026
screen 1366 768
steps sell
    choose Archivi > Chiudi tutte le finestre
    choose Vendite > Documenti di vendita
    keys Ctrl+N
    fill Cliente: C00002
    fill Tipo: #
    fill-cell 1 Articolo: TAZ
    fill-cell 1 Quantità: 3
begin in counter
choose Magazzino > Articoli
do sell: DT
fill-cell 2 Articolo: #
fill-cell 2 Descrizione: Montaggio
fill-cell 2 Quantità: 1
fill-cell 2 Prezzo: 50
keys F9 Return Return Escape
see Da fatturare

# The same again needs no invoice of its own.
do sell: FT
fill-cell 2 Articolo: #
fill-cell 2 Descrizione: Montaggio
fill-cell 2 Quantità: 1
fill-cell 2 Prezzo: 50
keys Ctrl+S
keys Return
see questa fattura non serve
press Torna qui

# Other work does, and the note's leaves it.
fill-cell 3 Articolo: #
fill-cell 3 Descrizione: Trasloco
fill-cell 3 Quantità: 1
fill-cell 3 Prezzo: 80
keys Ctrl+S
keys Return
see avrà la sua fattura
keys Return
see Salvat
cell 1 Descrizione: Trasloco
cell 1 Importo: 80,00

# The driver's note of an invoice's goods isn't free where it has other work.
do sell: FT
keys Ctrl+S
keys End Return
see Salvat
do sell: DT
fill-cell 2 Articolo: #
fill-cell 2 Descrizione: Collaudo
fill-cell 2 Quantità: 1
fill-cell 2 Prezzo: 40
keys Ctrl+S
row 1: Di una bozza di fattura TAZ
keys Return
see Di una bozza di fattura: 3 TAZ. Norvo ne fa un documento a parte, da confermare.
keys Return
see Salvat
cell 1 Descrizione: Collaudo
field Causale: VEN
