# What comes back takes its commission from the agent who sold it, at the rate of that sale, whoever looks after the customer now.
today 31/03/2026
steps document
    choose Archivi > Chiudi tutte le finestre
    choose Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: #
steps issue
    keys F9 Return Return Escape
    see Confermato
steps commissions
    choose Archivi > Chiudi tutte le finestre
    choose Vendite > Elaborazioni > Genera le provvigioni
    press Genera
    press Avvia
    keys Return
    choose Archivi > Chiudi tutte le finestre
    choose Vendite > Stampe > Elenco delle provvigioni
    press Stampa
    press Avvia
begin in represented
choose Vendite > Agenti
keys Ctrl+N
fill Codice: A2
fill Ragione sociale: Luca Riva
fill Provvigione %: 8
keys Ctrl+S
see Salvat
do document: FT
fill Cliente: C00006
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

# By a credit note that is typed before its customer is known, and by a row below zero.
do document: NC
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
fill Cliente: C00006
do issue
do document: FT
fill Cliente: C00006
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: -1
fill-cell 2 Articolo: ZUC
fill-cell 2 Quantità: 10
keys Ctrl+S
press Salva così
do issue
do commissions
printed Totale A2 | 0,00

# Who names the customer's own agent in the credit note means him.
do document: NC
fill Cliente: C00006
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
press Cliente
fill Agente: A1
press Righe
to-cell 1 Quantità
press Dettagli…
field Agente: A1
press Annulla
