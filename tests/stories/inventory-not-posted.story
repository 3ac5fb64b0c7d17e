# Who has typed his counts reads that the stock is still what it was, and the next key goes on to what corrects it.
today 31/03/2026
begin in counter
choose Magazzino > Inventario fisico
press Conteggi
type 3
keys Return
press Salva
see I conteggi da soli non cambiano le giacenze
field Stampa: Differenze
field Registra le rettifiche: Sì
picture inventory-not-posted
press Stampa
press Avvia
see Articoli con differenze: 1
press Registra
see Articoli rettificati: 1
