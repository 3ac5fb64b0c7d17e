# Goods are invoiced first, and brought by a delivery note that has the list's price: what comes back is credited at the price that was paid, and takes the commission from who sold it.
today 05/10/2026
steps document
    choose Archivi > Chiudi tutte le finestre
    choose Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: #
    fill Cliente: C00006
    fill-cell 1 Articolo: TAZ
steps print
    keys F9 Return Return Escape
begin in represented
choose Vendite > Agenti
keys Ctrl+N
fill Codice: A2
fill Ragione sociale: Luca Riva
fill Provvigione %: 8
keys Ctrl+S
see Salvat
do document: FT
fill-cell 1 Quantità: 20
fill-cell 1 Sconto: 10
press Cliente
fill Agente: A2
press Righe
do print
do document: DT
fill-cell 1 Quantità: 20
keys Ctrl+S
see Della fattura 1
keys Return
do print
do document: NC
fill-cell 1 Quantità: 3
cell 1 Prezzo: 22,50
cell 1 Sconto: 10
to-cell 1 Quantità
press Dettagli…
field Agente: A2
press Annulla
keys Escape
press Abbandona

# The same for goods that he fetches from here, also where a delivery note takes them back
do document: FT
fill Causale: RIT
fill-cell 1 Quantità: 10
fill-cell 1 Prezzo: 18
do print
do document: DT
fill-cell 1 Quantità: 10
keys Ctrl+S
see da ritirare
keys Return
do print
do document: DT
fill-cell 1 Quantità: -3
cell 1 Prezzo: 18,00
