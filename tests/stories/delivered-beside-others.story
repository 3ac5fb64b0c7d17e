# An invoice is typed of what a delivery note has brought, and of other goods. Only the note's leave it, and only once.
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
steps machine
    fill-cell 2 Articolo: MAC
    fill-cell 2 Quantità: 1
begin in counter
choose Magazzino > Articoli
do sell: DT
do machine
keys F9 Return Return Escape
see Da fatturare

# The cups were others when it was saved first. They stay when the machine turns out to be delivered.
do sell: FT
keys Ctrl+S
row 1: Del DdT 1, da fatturare TAZ
keys End Return
see Salvato
press Modifica
press Righe
do machine
fill-cell 3 Articolo: POSA
fill-cell 3 Quantità: 1
keys Ctrl+S
row 1: Del DdT 1, da fatturare MAC
keys Return
see avrà la sua fattura
keys Return
cell 1 Articolo: TAZ
cell 2 Articolo: POSA

# He has a machine on trial, too. Whoever leaves that question has all on the card again, also what is in the note.
do sell: DT
fill Causale: VIS
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
keys F9 Return Return Escape
see DdT
do sell: DT
keys Ctrl+S
keys End Return
keys F9 Return Return Escape
see Da fatturare
do sell: FT
fill-cell 1 Quantità: 9
do machine
fill-cell 2 Quantità: 2
keys Ctrl+S
row 1: Di DdT da fatturare DdT 1, 3: MAC, TAZ
keys Return Return
row 1: In prova da lui
keys Escape
cell 1 Quantità: 9
cell 2 Quantità: 2
keys Ctrl+S
row 1: Di DdT da fatturare DdT 1, 3: MAC, TAZ
