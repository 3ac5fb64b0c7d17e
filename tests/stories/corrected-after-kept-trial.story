# What a customer had on trial is sold once, and comes back once: whoever corrects or deletes its note later is asked.
today 20/03/2026
steps lend
    choose Archivi > Chiudi tutte le finestre
    choose Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: DT
    fill Cliente: #
    fill Causale: VIS
    fill-cell 1 Articolo: MAC
    fill-cell 1 Quantità: 2
    keys F9 Return Return Escape
    see Confermato
steps take back
    choose Archivi > Chiudi tutte le finestre
    choose Magazzino > Movimenti di magazzino
    keys Ctrl+N
    pick Tipo: Tra depositi
    fill Causale: VIS
    fill Cliente/fornitore: C00002
    fill Dal deposito: 05
    fill Al deposito: 01
    fill-cell 1 Articolo: MAC
    fill-cell 1 Quantità: #
    keys Ctrl+S
    see Salvato
steps correct note
    choose Archivi > Chiudi tutte le finestre
    choose Vendite > Documenti di vendita
    open DT
    press Modifica
steps mark
    press Cliente
    pick Da fatturare: Sì
    keys Ctrl+S
steps give up
    keys Return
    close
    press Abbandona
steps stock
    choose Archivi > Chiudi tutte le finestre
    choose Magazzino > Articoli
    open MAC
    field Giacenza: #

# One came back. The note is corrected to the other, which he keeps.
begin in counter
choose Magazzino > Articoli
do lend: C00002
do take back: 1
do correct note
fill-cell 1 Quantità: 1
do mark
see Hotel Gabbiano non ha più in prova tutta questa merce: MAC
picture kept-trial-marked
do give up

# It says what was brought, not what he has by now.
do correct note
fill-cell 1 Quantità: 1
keys Ctrl+S
see non ha più in prova
do give up

# It is invoiced at once by a copy of the note, which a colleague marks, too, or deletes.
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
open DT
keys Ctrl+D
fill Tipo: FT
fill-cell 1 Quantità: 1
keys F9 Return Return Escape
see Confermato
do correct note
do mark
see MAC è già venduta, o è tornata
do give up
keys Home
press Elimina
see senza questa scheda la giacenza è sbagliata
keys Return

# The same goes for what the warehouse has lent by a movement of its own.
steps transfer
    fill Causale: VIS
    fill Cliente/fornitore: #
steps from
    fill Dal deposito: #
steps to
    fill Al deposito: #
    fill-cell 1 Articolo: MAC
    fill-cell 1 Quantità: 1
    keys Ctrl+S
    see Salvato
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Movimenti di magazzino
keys Ctrl+N
pick Tipo: Tra depositi
do transfer: C00001
do from: 01
do to: 05
do transfer: C00001
do from: 05
do to: 01
close
keys End Up Return
press Modifica
fill-cell 1 Quantità: 2
keys Ctrl+S
see Salvat
press Modifica
fill-cell 1 Quantità: 1
keys Ctrl+S
see non ha più in prova tutta questa merce: MAC
picture kept-trial-transfer
do give up
keys End Up
press Elimina
see senza questa scheda la giacenza è sbagliata
picture kept-trial-deleted
keys Return

# One that names nobody has lent him nothing.
press Nuovo
pick Tipo: Tra depositi
do transfer:
do from: 01
do to: 05
do transfer:
do from: 05
do to: 01
close
keys End Up
press Elimina
not see la giacenza è sbagliata
