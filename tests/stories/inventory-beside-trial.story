# Who counts the shelf counts neither the grinders that a customer tries at home nor those at the workshop, and they stay in stock.
today 31/03/2026
steps lend
    choose Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: DT
    fill Cliente: C00001
    fill Causale: #
    fill-cell 1 Articolo: MAC
    fill-cell 1 Quantità: 1
    keys F9 Return Return Escape
    see Confermato
    choose Archivi > Chiudi tutte le finestre
steps differences
    pick Stampa: Differenze
    pick Registra le rettifiche: Sì
    press Stampa
    press Avvia
steps deposits
    choose Archivi > Chiudi tutte le finestre
    choose Magazzino > Articoli
    open MAC
    press Depositi
begin in counter
do lend: VIS
do lend: LAV
choose Magazzino > Inventario fisico
press Stampa
press Avvia
printed Conteggio del 31/03/2026 · Magazzino 01 · Depositi da 01 a 30, senza 03, 04, 05, 06
printed MAC | Macinacaffè | PZ | 4,00
picture inventory-sheet-beside-trial
close
press Conteggi
see Depositi da 01 a 30, senza 03, 04, 05, 06 · 31/03/2026
picture inventory-counts-beside-trial
fill-cell 1 Contato: 4
keys Ctrl+S
do differences
see I conteggi corrispondono alle giacenze
keys Return

# One has gone from the shelf, and none from the customer.
press Conteggi
fill-cell 1 Contato: 3
keys Ctrl+S
do differences
press Registra
keys Return
do deposits
cell 1 Quantità: 3
cell 4 Quantità: 1
cell 5 Quantità: 1
choose Archivi > Chiudi tutte le finestre

# What he has is counted by itself.
choose Magazzino > Inventario fisico
pick Depositi: Uno solo
fill Deposito: 05
press Conteggi
fill-cell 1 Contato: 0
keys Ctrl+S
do differences
press Registra
keys Return
do deposits
cell 1 Quantità: 3
cell 5 Quantità:

# Counted before the shelf, it isn't what the shelf has; and who counts the shelf before the corrections reads that it has to be counted again.
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Inventario fisico
pick Depositi: Uno solo
fill Deposito: 04
press Conteggi
fill-cell 1 Contato: 2
keys Ctrl+S
pick Depositi: Tutti i propri
press Conteggi
cell 1 Contato:
fill-cell 1 Contato: 3
keys Ctrl+S
see Ne sostituiscono altri: MAC (2 nel deposito 04)
picture inventory-replaces-other-deposit
