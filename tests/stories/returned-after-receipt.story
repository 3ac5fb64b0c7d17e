# What was sold on a fiscal receipt comes back at the price that was paid for it.
today 31/03/2026
steps sell
    keys Ctrl+N
    fill Tipo: RF
    fill Cliente: C00002
    fill-cell 1 Articolo: MAC
    fill-cell 1 Quantità: #
begin in counter
choose Vendite > Tipi di documento
keys Ctrl+N
fill Codice: RF
fill Descrizione: Ricevuta
pick Documento: Ricevuta fiscale
fill Causale magazzino: VEN
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
do sell: 1
fill-cell 1 Prezzo: 150
keys F9 Return Return Escape
see Confermato
do sell: -1
cell 1 Prezzo: 150,00
field Totale: -183,00
