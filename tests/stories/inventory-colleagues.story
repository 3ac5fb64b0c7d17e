# Two colleagues count, each a shelf of his own, and goods are sold meanwhile: a proposed stock is nobody's count.
today 31/03/2026
begin in moved
open the network
at anna
start --client
press È la stessa
choose Magazzino > Inventario fisico
pick Nei conteggi proponi la giacenza: Sì
press Conteggi
fill-cell 3 Contato: 55
at server
choose Magazzino > Inventario fisico
pick Nei conteggi proponi la giacenza: Sì
press Conteggi
fill-cell 2 Contato: 40
fill-cell 3 Contato: 54
keys Ctrl+S
press Conteggi
cell 1 Contato: 4
cell 2 Contato: 40
keys Escape
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: DT
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
keys F9 Return Return Escape
see Da fatturare
at anna
keys Ctrl+S
see Ne sostituiscono altri: ZUC (54)
picture inventory-counted-by-others
keys Return
pick Stampa: Differenze
press Stampa
press Avvia
printed TAZ | 43,00 | 40,00 | -3,00
printed ZUC | 60,00 | 55,00 | -5,00
not printed MAC
close

# Who finds all as it is proposed has nothing to type, and hears it
press Conteggi
cell 1 Giacenza: 3
cell 1 Contato: 3
keys Ctrl+S
see Non hai scritto nessun conteggio
keys Return
choose Archivi > Chiudi tutte le finestre

# A stock below zero can't be: the 0 that is proposed corrects it
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: DT
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 5
keys F9 Return Return Escape
choose Magazzino > Inventario fisico
pick Nei conteggi proponi la giacenza: Sì
press Conteggi
cell 1 Giacenza: -2
cell 1 Contato: 0
keys Ctrl+S
pick Stampa: Differenze
press Stampa
press Avvia
printed MAC | -2,00 | 0,00 | 2,00
close

# All deposits were counted as one: a count of one of them takes that one's place, and says so
press Conteggi
fill-cell 2 Contato: 41
keys Ctrl+S
pick Depositi: Uno solo
press Conteggi
fill-cell 2 Contato: 40
keys Ctrl+S
see Ne sostituiscono altri: TAZ (41)
