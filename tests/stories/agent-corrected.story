# An invoice had the wrong agent. The right one gets its commission; where the other has it already, whoever
# corrects the invoice is told.
today 31/03/2026
begin in represented
steps invoice
    choose Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: FT
    fill Cliente: C00006
    fill-cell 1 Articolo: MAC
    fill-cell 1 Quantità: 2
    keys F9 Return Return Escape
    see Confermato
    choose Archivi > Chiudi tutte le finestre
steps correct
    choose Vendite > Documenti di vendita
    open FT 1
    press Modifica
    press Cliente
steps generate
    choose Archivi > Chiudi tutte le finestre
    choose Vendite > Elaborazioni > Genera le provvigioni
    press Genera
    press Avvia
    see Provvigioni generate: 1.
    keys Return
    choose Archivi > Chiudi tutte le finestre

choose Vendite > Agenti
keys Ctrl+N
fill Codice: A2
fill Ragione sociale: Luca Riva
keys Ctrl+S
choose Archivi > Chiudi tutte le finestre
do invoice
do correct
fill Agente: A2
keys Ctrl+S
see Salvato
do generate
choose Vendite > Provvigioni
row 1: A2
choose Archivi > Chiudi tutte le finestre

do correct
fill Agente: A1
keys Ctrl+S
see restano all'agente e alla percentuale di prima
keys Escape
fill Agente: A2
keys Ctrl+S
see Salvato
press Modifica
press Cliente
fill Agente: A1
keys Ctrl+S
press Continua
see Salvato
