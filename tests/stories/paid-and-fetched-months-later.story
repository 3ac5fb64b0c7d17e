# An ordinary invoice has sold boxes that are fetched for the first time three months later. Norvo asks once; who says that they are others isn't asked again about them.
today 05/10/2026
steps show
    choose Archivi > Chiudi tutte le finestre
    choose #
steps sell
    do show: Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: #
    fill Cliente: C00002
steps boxes
    fill-cell 1 Articolo: TAZ
    fill-cell 1 Quantità: #
    keys Ctrl+S
steps day
    quit
    today #
    start again COUNTER
    choose Magazzino > Articoli
begin in counter
choose Magazzino > Articoli
do sell: FT
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 10
fill-cell 2 Articolo: MAC
fill-cell 2 Quantità: 2
keys Ctrl+S
see Salvato
keys F9 Return Return Escape
see Confermato
do day: 20/12/2026
do sell: DT
do boxes: 4
row 1: Altra merce, dal magazzino
row 2: Della fattura 1 TAZ (05/10/2026)
keys Return
see Salvato
do sell: DT
do boxes: 4
see Salvato

# The machines are another matter.
do sell: DT
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
keys Ctrl+S
row 1: Altra merce, dal magazzino
open Della fattura
see Della fattura 1 resta da ritirare: 1 MAC.
keys Return
see Salvato
field Causale:
press Cliente
field Da fatturare: No
