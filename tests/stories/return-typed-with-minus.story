# What comes back is typed with a minus on an ordinary note, and without one where the document does nothing but take back. Whoever names its type or causal later has the rows put right, or is asked.
today 20/11/2026
steps type
    keys Ctrl+N
    fill Tipo: #
    fill Cliente: C00002
steps return
    fill-cell 1 Articolo: MAC
    fill-cell 1 Quantità: #
steps confirm
    keys F9 Return Return Escape
    see Confermato
begin in counter
choose Vendite > Documenti di vendita

# More comes back than is bought: the invoice becomes a credit note, to and fro
do type: FT
do return: 3
do confirm
do type: FT
do return: -2
fill-cell 2 Articolo: TAZ
fill-cell 2 Quantità: 1
keys F9
see di solito è una nota di credito, che si fa con il suo tipo di documento
keys Escape
press Modifica
fill Tipo: NC
field Totale: 436,15
fill Tipo: FT
field Totale: -436,15
fill Tipo: NC
do confirm
field Totale: 436,15

# Typed with a minus on a credit note
do type: NC
do return: -1
keys F9
see Il totale della nota di credito è sotto zero
keys Return
press Modifica
fill-cell 1 Quantità: 1
keys Ctrl+S
see Salvato

# The causal last; then typed with a minus below it
do type: DT
fill Cliente: C00001
do return: -1
fill Causale: RESC
cell 1 Quantità: 1
fill Causale: VEN
cell 1 Quantità: -1
fill Causale: RESC
keys Ctrl+S
see Salvato
press Modifica
fill-cell 1 Quantità: -1
keys Ctrl+S
see ciò che ha il segno meno uscirebbe di nuovo
keys Return
fill Causale: VEN
cell 1 Quantità: -1
fill Causale: RESC
cell 1 Quantità: 1
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Articoli
open MAC
field Giacenza: 7

# Typed with a minus beside what he buys, where he has it on trial
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
do type: DT
fill Causale: VIS
do return: 2
do confirm
do type: FT
do return: -1
fill-cell 2 Articolo: TAZ
fill-cell 2 Quantità: 10
keys Ctrl+S
see Hotel Gabbiano ha ancora MAC, che è nostra
keys Return
fill-cell 1 Quantità: 0
keys Ctrl+S
press Continua
see Salvato
