# December's invoices are deleted. One of them is an advance that no order names: without it the customer would pay his goods in full.
today 20/12/2026
steps delete all
    choose Vendite > Elenco dei documenti
    pick Documenti: Tutti
    pick Elimina gli altri documenti confermati e i DdT fatturati: Sì
    press Stampa
    press Stampa ed elimina
    press Avvia
begin in counter
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: FT
fill Cliente: C00002
fill-cell 1 Articolo: #
fill-cell 1 Descrizione: Acconto
fill-cell 1 Quantità: 1
fill-cell 1 Prezzo: 285
fill-cell 1 IVA: 22
keys F9 Return Return Escape
see Confermato
choose Archivi > Chiudi tutte le finestre
do delete all
see Questi acconti non sono ancora scalati
see nessun ordine li nomina
picture free-advance-deleted
press Annulla
choose Archivi > Chiudi tutte le finestre

# On an order it outlives its invoice.
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 4
press Spese e acconti
fill Prima fattura di acconto/Numero interno: 1
keys F9 Return Escape
see Confermato
choose Archivi > Chiudi tutte le finestre
do delete all
see Documenti eliminati: 1
keys Return
choose Archivi > Chiudi tutte le finestre
choose Ordini > Ordini clienti
open Gabbiano
keys F6 Return
fill Tipo: FT
field Totale: 579,50
