# What a customer has on trial has a card of its own. What went there hasn't left it, too: loads less unloads are the stock.
today 31/03/2026
begin in moved
choose Magazzino > Movimenti di magazzino
keys Ctrl+N Ctrl+3
fill Causale: VIS
fill Cliente/fornitore: C00002
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 12
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Schede degli articoli
fill Articolo da: TAZ
pick Depositi: Uno solo
fill Deposito: 05
press Stampa
press Avvia
printed Totale | 12,00 | 0,00 | 12,00
close
fill Deposito: 01
press Stampa
press Avvia
printed Totale | 100,00 | 69,00 | 31,00
