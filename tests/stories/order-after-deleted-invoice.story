# An order's first invoice is deleted with the year's documents: what it has taken of the advance stays taken.
today 20/12/2026
begin in counter
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: FT
fill Cliente: C00002
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 1
fill-cell 1 Prezzo: 500
keys F9 Return Return Escape
see Fattura 1
choose Archivi > Chiudi tutte le finestre
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 10
press Spese e acconti
fill Prima fattura di acconto/Numero interno: 1
keys F9 Return Escape
see Confermato
keys F6
press Evadi
fill Tipo: FT
fill-cell 1 Quantità: 2
press Spese e acconti
keys F9 Return Return
keys Escape
see Fattura 2
choose Archivi > Chiudi tutte le finestre
choose Vendite > Elenco dei documenti
pick Documenti: Tutti
pick Elimina gli altri documenti confermati e i DdT fatturati: Sì
press Stampa
press Stampa ed elimina
press Avvia
see Documenti eliminati: 2.
see Ordine 1 del 20/12/2026: acconti 120,00
picture deleted-order-rest
keys Return
choose Archivi > Chiudi tutte le finestre
choose Ordini > Ordini clienti
open Gabbiano
keys F6
press Evadi
fill Tipo: FT
press Spese e acconti
field Prima fattura di acconto/Imponibile: 120,00
field Prima fattura di acconto/Imposta: 26,40
