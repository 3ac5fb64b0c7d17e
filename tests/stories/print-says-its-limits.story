# The head of a list says all that it was limited to: who files it reads there why a document is missing.
today 12/03/2026
begin in stockroom
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Cliente: C00001
fill Tipo: FT
fill Data: 12/03/2026
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre
choose Vendite > Stampe > Elenco dei documenti
pick Documenti: Fatture
fill Cliente da: C00001
press Stampa
press Avvia
printed Fatture · Clienti da C00001
choose Archivi > Chiudi tutte le finestre
choose Ordini > Stampe > Elenco degli ordini clienti
fill Numero da: 1
press Stampa
press Avvia
printed Numero da 1
choose Archivi > Chiudi tutte le finestre
choose Ordini > Stampe > Elenco degli ordini clienti
press Altri limiti
see La consegna dell'intero ordine
