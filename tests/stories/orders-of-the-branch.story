# Who gives a branch's orders a suffix finds it where ordered goods are typed: both orders were called 1.
today 12/03/2026
steps order
    choose Archivi > Chiudi tutte le finestre
    choose Ordini > Ordini clienti
    keys Ctrl+N
    fill Tipo: #
    fill Cliente: C00002
    fill-cell 1 Articolo: MAC
steps confirm
    keys F9 Return Escape
    see Confermato
begin in counter
choose Vendite > Tipi di documento
keys Ctrl+N
fill Codice: OB
fill Descrizione: Ordine filiale
pick Documento: Ordine cliente
fill Suffisso: B
fill Causale magazzino: VEN
keys Ctrl+S
see Salvat
do order: OC
fill-cell 1 Quantità: 2
do confirm
do order: OB
fill-cell 1 Quantità: 3
do confirm
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 4
keys Ctrl+S
row 1: Ordini 1, 1/B: 5 MAC
