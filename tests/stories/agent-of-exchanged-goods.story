# A faulty piece is exchanged for its like. Nothing is sold, so nobody earns or loses anything: whoever sold the first one keeps his commission, though another agent looks after the customer now.
today 31/03/2026
steps document
    choose Archivi > Chiudi tutte le finestre
    choose Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: #
    fill Cliente: C00006
steps issue
    keys F9 Return Return Escape
    see Confermato
steps agent of row
    to-cell # Quantità
    press Dettagli…
begin in represented
choose Vendite > Agenti
keys Ctrl+N
fill Codice: A2
fill Ragione sociale: Luca Riva
fill Provvigione %: 8
keys Ctrl+S
see Salvat
do document: FT
press Cliente
fill Agente: A2
press Righe
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 2
do issue
choose Archivi > Chiudi tutte le finestre
choose Vendite > Agenti
open A2
press Modifica
fill Provvigione %: 3
keys Ctrl+S
see Salvat

# One piece of each agent's is exchanged.
do document: FT
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: -1
fill-cell 2 Articolo: MAC
fill-cell 2 Quantità: -1
do agent of row: 2
fill Agente: A1
press OK
fill-cell 3 Articolo: MAC
fill-cell 3 Quantità: 1
fill-cell 4 Articolo: MAC
fill-cell 4 Quantità: 1
do agent of row: 3
field Agente: A2
field Provvigione %: 8,00
press Annulla
do agent of row: 4
field Agente: A1
field Provvigione %: 5,00
press Annulla
keys Escape
press Abbandona

do document: FT
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: -1
fill-cell 2 Articolo: MAC
fill-cell 2 Quantità: 1
do agent of row: 2
field Agente: A2
field Provvigione %: 8,00
press Annulla

# Typed again it is the same.
fill-cell 2 Articolo: MAC
fill-cell 2 Quantità: 1
do agent of row: 2
field Agente: A2
field Provvigione %: 8,00
press Annulla

# It comes back, too: that takes the commission that was paid for it.
fill-cell 2 Quantità: -1
do agent of row: 2
field Agente: A2
field Provvigione %: 8,00
press Annulla

# Two leave for one: today's agent has sold them.
fill-cell 2 Quantità: 2
do agent of row: 2
field Agente: A1
field Provvigione %: 5,00
press Annulla
fill-cell 2 Quantità: 1
fill-cell 3 Articolo: ZUC
fill-cell 3 Quantità: 10
do issue
choose Archivi > Chiudi tutte le finestre
choose Vendite > Elaborazioni > Genera le provvigioni
press Genera
press Avvia
keys Return
choose Archivi > Chiudi tutte le finestre
choose Vendite > Stampe > Elenco delle provvigioni
press Stampa
press Avvia
printed Totale A2 | 30,40

# The sale was somebody else's, as it turns out.
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
open FT 1
press Modifica
press Cliente
fill Agente: A1
keys Ctrl+S
press Continua
see Salvat
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
open FT 2
do agent of row: 2
field Agente: A1
press Annulla

# One agent sold cups by two invoices. They come back in two rows, and as many leave in one: it is his as long as both sales are.
steps sell
    do document: FT
    press Cliente
    fill Agente: A2
    press Righe
    fill-cell 1 Articolo: TAZ
    fill-cell 1 Quantità: #
    do issue
steps last sale was of
    choose Archivi > Chiudi tutte le finestre
    choose Vendite > Documenti di vendita
    open FT 4
    press Modifica
    press Cliente
    fill Agente: #
    keys Ctrl+S
    see Salvat
    choose Archivi > Chiudi tutte le finestre
    choose Vendite > Documenti di vendita
    open FT 5
    do agent of row: 3
do sell: 3
do sell: 1
do document: FT
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: -3
fill-cell 2 Articolo: TAZ
fill-cell 2 Quantità: -1
fill-cell 3 Articolo: TAZ
fill-cell 3 Quantità: 4
fill-cell 4 Articolo: ZUC
fill-cell 4 Quantità: 10
do agent of row: 3
field Agente: A2
press Annulla
do issue
do last sale was of: A1
field Agente: A1
field Provvigione %: 5,00
press Annulla
do last sale was of: A2
field Agente: A2
field Provvigione %: 3,00
