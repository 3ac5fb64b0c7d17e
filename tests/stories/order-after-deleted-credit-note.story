# An advance that was paid back doesn't come off again once the list has deleted its credit note.
today 20/12/2026
begin in counter
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: FT
fill Cliente: C00001
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 1
fill-cell 1 Prezzo: 100
keys F9
open Altra merce
keys Return Return Escape
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: FT
fill Cliente: C00002
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 1
fill-cell 1 Prezzo: 500
keys F9 Return Return Escape
choose Archivi > Chiudi tutte le finestre
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 10
press Spese e acconti
fill Prima fattura di acconto/Numero interno: 2
keys F9 Return Escape
see Confermato
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
open FT 2
keys Ctrl+D
fill Tipo: NC
keys F9 Return Return
keys Escape
see Confermato
choose Archivi > Chiudi tutte le finestre
choose Vendite > Elenco dei documenti
pick Documenti: Tutti
pick Elimina gli altri documenti confermati e i DdT fatturati: Sì
pick Ordina per: Numero
press Stampa
press Stampa ed elimina
press Avvia
see Documenti eliminati

keys Return
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: FT
fill Cliente: C00002
fill Da ordine n.: 1
press Spese e acconti
field Prima fattura di acconto/Imponibile: 
kill
