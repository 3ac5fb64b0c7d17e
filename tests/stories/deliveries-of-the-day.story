# Each morning what is to be delivered that day leaves, whenever it was ordered: the second date is enough. Between two dates are the orders that were written then.
today 31/03/2026
begin in shelves
choose Ordini > Ordini clienti
keys Ctrl+N
fill Data: 30/03/2026
fill Cliente: C00002
fill-cell 1 Articolo: ZUC
fill-cell 1 Quantità: 3
fill-cell 1 Consegna: 31/03/2026
fill-cell 2 Articolo: TAZ
fill-cell 2 Quantità: 2
fill-cell 2 Consegna: 02/04/2026
keys F9 Return Escape
see Confermato
choose Archivi > Chiudi tutte le finestre
choose Ordini > Evasione degli ordini
focus Genera documenti o movimenti
fill Ordini scritti dal: 31/03/2026
see Per le consegne di un giorno scrivi solo la seconda data
fill al: 31/03/2026
press Evadi
press Avvia
see Nessun dato corrisponde
keys Return
fill Ordini scritti dal:
press Evadi
press Avvia
printed ZUC | 31/03/2026 | 3,00
not printed TAZ
