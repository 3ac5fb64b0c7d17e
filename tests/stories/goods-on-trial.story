# Grinders that a customer tries at home stay in stock, among goods with others, until he buys them or they come back.
today 20/03/2026
steps lend
    choose Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: DT
    fill Cliente: #
    fill Causale: VIS
    fill-cell 1 Articolo: MAC
    fill-cell 1 Quantità: 2
    keys F9 Return Return Escape
    see Confermato
steps stock
    choose Archivi > Chiudi tutte le finestre
    choose Magazzino > Articoli
    open MAC
    field Giacenza: #
    press Depositi
steps take back
    choose Archivi > Chiudi tutte le finestre
    choose Magazzino > Movimenti di magazzino
    keys Ctrl+N
    fill Causale: RESC
    fill Cliente/fornitore: C00002
    fill-cell 1 Articolo: MAC
    fill-cell 1 Quantità: 1
    keys Ctrl+S

# He keeps one: the invoice that is copied from the note takes it from there.
begin in counter
do lend: C00002
keys Ctrl+D
fill Tipo: FT
see Esce la merce che il cliente ha già, dal deposito 05
fill-cell 1 Quantità: 1
fill Cliente: C00001
fill Cliente: C00002
keys F9 Return Return Escape
see Fattura 1
do stock: 5
field Presso terzi: 1

# The other one comes back, and was never out of stock.
do take back
row 1: Nostra, che torna MAC
keys Return
see Torna dal deposito 05 al 01
picture return-of-goods-on-trial
keys Ctrl+S
see Salvato
do stock: 5
field Presso terzi:

# What he buys and brings back is a return again.
do take back
see Salvato
choose Archivi > Chiudi tutte le finestre

# He keeps both: the note is marked to be invoiced at the month's end, and so they are sold. A slip changes nothing.
do lend: C00001
press Modifica
press Cliente
pick Da fatturare: Sì
pick Da fatturare: No
press Righe
field Causale: VIS
press Cliente
pick Da fatturare: Sì
see La merce è venduta: la causale è VEN
keys Ctrl+S
see Salvato
do stock: 4
field Presso terzi:

# What comes back with a note of its own comes off the month's invoice.
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: DT
fill Cliente: C00001
fill Causale: RESC
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
press Cliente
pick Da fatturare: Sì
press Righe
keys F9 Return Return Escape
see Da fatturare
choose Vendite > Fatturazione differita e stampa in serie
fill Data delle fatture: 20/03/2026
press Stampa
press Avvia
press Crea le fatture
see Fatture create: 1
keys Return
printed Imponibile | 190,00
do stock: 5

# He keeps one of two, and has one invoice a month: his delivery note takes it from there, too.
choose Archivi > Chiudi tutte le finestre
do lend: C00001
keys Ctrl+D
fill Causale: VEN
fill-cell 1 Quantità: 1
keys F9 Return Return Escape
see Da fatturare
do stock: 4
field Presso terzi: 1

# Who types the sale afresh is asked which goods they are.
steps sell
    keys Ctrl+N
    fill Tipo: FT
    fill Cliente: C00002
    fill-cell 1 Articolo: MAC
    fill-cell 1 Quantità: #
choose Archivi > Chiudi tutte le finestre
do lend: C00002
do sell: 1
keys Ctrl+S
row 1: In prova da lui MAC, nel deposito 05
keys Return
see Salvato
keys F9 Return Return Escape
see Confermato
do sell: 1
keys Ctrl+S
open Altra merce
see Salvato
do stock: 2
field Presso terzi: 2
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
do sell: 2
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 2
keys Ctrl+S
see Salvato

# So is who delivers his order of what he has.
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: DT
fill Cliente: C00001
fill Causale: VIS
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 50
keys F9 Return Return Escape
see Confermato
keys Ctrl+N
fill Tipo: DT
fill Cliente: C00001
fill Da ordine n.: 1
keys Return
fill-cell 2 Quantità: 0
keys Ctrl+S
row 1: In prova da lui TAZ
keys Return
press Continua
see Salvato

# What is added to such a document isn't with him, nor is what came back without his name.
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
do sell: 1
keys Ctrl+S Return
see Salvato
press Modifica
press Righe
fill-cell 2 Articolo: TAZ
fill-cell 2 Quantità: 99
keys Ctrl+S
see TAZ non basta: scrivi il resto in un altro documento
keys Return
caret 2 Quantità
keys Escape
press Abbandona
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Movimenti di magazzino
keys Ctrl+N
pick Tipo: Tra depositi
fill Causale: VIS
fill Dal deposito: 05
fill Al deposito: 02
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
do sell: 2
keys Ctrl+S
see Salvato

# Nor are goods from the shelf, once their document is corrected to his deposit.
press Modifica
press Riferimenti
fill Dal deposito: 05
keys Ctrl+S
see MAC non basta
