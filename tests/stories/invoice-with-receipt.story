# An invoice with its receipt is an invoice: the note for its goods doesn't sell them again.
today 31/03/2026
steps sell
    keys Ctrl+N
    fill Tipo: #
    fill Cliente: C00002
begin in counter
choose Vendite > Tipi di documento
keys Ctrl+N
fill Codice: FR
fill Descrizione: Fattura con ricevuta
pick Documento: Fattura con ricevuta
fill Suffisso: R
fill Causale magazzino: VEN
fill Causale contabile: FV
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
do sell: FR
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
keys F9 Return Return Escape
see Confermato
do sell: DT
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
keys Ctrl+S
open Della fattura 1/R
see Salvato
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Articoli
open MAC
field Giacenza: 5
