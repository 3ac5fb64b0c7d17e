# Transport that was agreed for an order comes with each part of it: who delivers the second one is asked, and may take it off.
today 12/03/2026
steps deliver
    choose Archivi > Chiudi tutte le finestre
    choose Ordini > Ordini clienti
    open Hotel Gabbiano
    keys F6
    press Evadi
    fill-cell 1 Quantità: #
steps order
    begin in #
    choose Ordini > Ordini clienti
    keys Ctrl+N
    fill Cliente: C00002
    fill-cell 1 Articolo: TAZ
    fill-cell 1 Quantità: 10
    press Spese e acconti
    fill Trasporto: 20
    keys F9 Return Escape
    see Confermato
do order: counter
do deliver: 4
keys Ctrl+S
see Salvato
do deliver: 3
keys Ctrl+S
see sono già in: Documento di trasporto da confermare del 12/03/2026 (trasporto 20,00). Vuoi addebitarle di nuovo?
keys Return
focus Trasporto
keys Delete
keys Ctrl+S
see Salvato
press Spese e acconti
field Trasporto:

# Who charges it for each load says so once
do deliver: 1
keys Ctrl+S
press Salva così
see Salvato
press Modifica
fill-cell 1 Quantità: 2
keys Ctrl+S
see Salvato

# The batch has nobody to ask, and tells it
choose Archivi > Chiudi tutte le finestre
choose Ordini > Evasione degli ordini
pick Genera documenti o movimenti: Sì
press Evadi
press Avvia
see Ordini con spese che un altro documento ha già addebitato: 1

# A pro forma has announced it and charged nothing. Once a note has, and the month's invoice, its own asks.
kill
do order: shelves
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: PF
fill Da ordine n.: 1
keys Ctrl+S
see Salvato
do deliver: 4
press Spese e acconti
fill Trasporto: 15
keys F9 Return Return Escape
choose Archivi > Chiudi tutte le finestre
choose Vendite > Fatturazione differita e stampa in serie
press Stampa
press Avvia
press Crea le fatture
see Fatture create: 1
keys Return
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
open PF
press Modifica
fill Tipo: FT
keys Ctrl+S
see sono già in: Documento di trasporto 1 del 12/03/2026 (trasporto 15,00). Vuoi
