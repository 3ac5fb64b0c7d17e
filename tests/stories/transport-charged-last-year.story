# The first part of an order has paid its transport in December, and its invoice is deleted to close the year: who delivers the rest is still asked.
today 20/12/2026
begin in counter
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 5
press Spese e acconti
fill Trasporto: 40
keys F9 Return Escape
see Confermato
keys F6 Return
fill Tipo: FT
fill-cell 1 Quantità: 2
keys F9 Return Return Escape
see Confermato
choose Archivi > Chiudi tutte le finestre
choose Vendite > Elenco dei documenti
pick Documenti: Tutti
pick Elimina gli altri documenti confermati e i DdT fatturati: Sì
press Stampa
press Stampa ed elimina
press Avvia
see Documenti eliminati: 1
keys Return
choose Archivi > Chiudi tutte le finestre
choose Ordini > Ordini clienti
open Gabbiano
keys F6 Return
fill Tipo: FT
keys Ctrl+S
see Le spese dell'ordine 1 sono già in: un documento eliminato. Vuoi addebitarle di nuovo?
keys Return
focus Trasporto
keys Delete
keys Ctrl+S
see Salvato
press Righe
field Totale: 695,40

# Of another order nothing has left yet: one of its articles can't be had any more, and the other pays the transport for the first time.
choose Archivi > Chiudi tutte le finestre
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00001
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
fill-cell 2 Articolo: TAZ
fill-cell 2 Quantità: 4
press Spese e acconti
fill Trasporto: 40
keys F9 Return Escape
see Confermato
press Righe
press Modifica
fill-cell 1 Non evadibile: 1
keys Ctrl+S
see Salvato
keys F6 Return
fill Tipo: FT
keys Ctrl+S
see Salvato
