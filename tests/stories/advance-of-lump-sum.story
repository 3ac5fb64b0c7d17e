# A job that is invoiced in words takes off what was paid beforehand, too. One more advance isn't asked about it.
today 31/03/2026
steps invoice
    choose Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: FT
    fill Cliente: C00002
steps in words
    fill-cell 1 Descrizione: #
    fill-cell 1 Quantità: 1
    fill-cell 1 Prezzo: 300
    fill-cell 1 IVA: 22
begin in counter
do invoice
fill-cell 1 Articolo: #
do in words: Acconto impianto
keys F9 Return Return Escape
see Confermato
choose Archivi > Chiudi tutte le finestre
do invoice
fill-cell 1 Articolo: #
do in words: Secondo acconto impianto
keys Ctrl+S
see Salvat
choose Archivi > Chiudi tutte le finestre
do invoice
fill-cell 1 Articolo: #
do in words: Impianto a corpo
fill-cell 1 Prezzo: 1000
keys Ctrl+S
see L'acconto della fattura 1 del 31/03/2026 è ancora da scalare
press Sì
see Salvat
field Totale: 854,00

# The list of documents has the VAT that it states, less that of the advance.
choose Archivi > Chiudi tutte le finestre
choose Vendite > Elenco dei documenti
press Stampa
press Avvia
printed Imponibile 700,00 · imposta 154,00
