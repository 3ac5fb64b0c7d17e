# A delivery note was written for the wrong customer, and some of its goods came back from the right one. Once it has him, they take the commission from the agent
# who sold them; once it is deleted, from the customer's own.
today 31/03/2026
steps new
    choose Archivi > Chiudi tutte le finestre
    choose Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: #
steps the credit note pays
    choose Archivi > Chiudi tutte le finestre
    choose Vendite > Documenti di vendita
    open 231,80
    to-cell 1 Quantità
    press Dettagli…
    field Agente: #
    press Annulla
begin in represented
choose Vendite > Agenti
keys Ctrl+N
fill Codice: A2
fill Ragione sociale: Luca Riva
fill Provvigione %: 8
keys Ctrl+S
see Salvat
do new: DT
fill Cliente: C00002
press Cliente
fill Agente: A2
press Righe
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 2
keys Ctrl+S
see Salvato
do new: NC
fill Cliente: C00006
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
keys Ctrl+S
see Salvato
do the credit note pays: A1
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
open Hotel Gabbiano
press Modifica
fill Cliente: C00006
keys Ctrl+S
see Salvato
do the credit note pays: A2
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
open 463,60
close
press Elimina
press Elimina
rows 1
do the credit note pays: A1
