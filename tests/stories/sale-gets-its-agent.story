# A sale was written for the wrong agent, and some of it has come back. Once the sale has the right one, he earns what the customer keeps, and the other neither
# gets nor pays anything.
today 31/03/2026
steps document
    choose Archivi > Chiudi tutte le finestre
    choose Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: #
steps issue
    keys F9 Return Return Escape
    see Confermato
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
do document: NC
fill Cliente: C00006
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
do issue
keys Escape
open 463,60
press Modifica
press Cliente
fill Agente: A1
keys Ctrl+S
see Salvato

# Who names an agent in a credit note means him, also where the other has sold the goods since.
do document: NC
fill Cliente: C00006
fill-cell 1 Articolo: ZUC
fill-cell 1 Quantità: 1
keys Ctrl+S
see Salvato
do document: FT
fill Cliente: C00006
press Cliente
fill Agente: A2
press Righe
fill-cell 1 Articolo: ZUC
fill-cell 1 Quantità: 3
do issue
keys Escape
open 28,60
press Modifica
press Cliente
fill Agente: A2
keys F9 Return Return Escape
see Confermato
choose Archivi > Chiudi tutte le finestre
choose Vendite > Elaborazioni > Genera le provvigioni
press Genera
press Avvia
keys Return
choose Archivi > Chiudi tutte le finestre
choose Vendite > Stampe > Elenco delle provvigioni
press Stampa
press Avvia
printed Totale A1 | 190,00 | 5,00 | 9,50
printed Totale A2 | 52,00 | 8,00 | 4,16

# A group has paid for what its member brings back.
do document: DT
fill Cliente: C00006
press Cliente
fill Agente: A2
press Destinazione e trasporto
fill Destinazione: C00003
press Righe
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 7
keys Ctrl+S
see Salvato
do document: NC
fill Cliente: C00003
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 1
press Dettagli…
field Agente: A2
press Annulla
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
open DT
press Modifica
press Cliente
fill Agente: A1
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
open Comune
to-cell 1 Quantità
press Dettagli…
field Agente: A1
press Annulla
