# Last year's machine isn't bought to have it in stock, nor because it was sold; it is for the customer who waits for
# it, and the proposal says what it is. Its copy is this year's, which the supplier has under another code.
today 31/03/2026
begin in reordering
choose Magazzino > Articoli
open CAF
press Modifica
pick Obsoleto: Sì
press Acquisto
fill Suo codice: CAFFE-25
keys Ctrl+S
see Salvato
keys Ctrl+D
fill Codice: CAF26
field Obsoleto: No
press Acquisto
field Suo codice:
fill Suo codice: CAFFE-26
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre

choose Ordini > Proposta degli acquisti
press Proponi
press Avvia
printed CAF26 | Caffè in grani
not printed CAF | Caffè in grani
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Giacenze e valorizzazione
pick Stampa: Sotto scorta
press Stampa
press Avvia
printed CAF | Caffè in grani
printed Obsoleto: la proposta degli acquisti non lo ordina per la scorta
choose Archivi > Chiudi tutte le finestre
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: CAF
fill-cell 1 Quantità: 4
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre
choose Ordini > Proposta degli acquisti
press Proponi
press Avvia
picture of page obsolete-article
printed CAF | Caffè in grani | KG | 0,00 | 4,00
printed Obsoleto: si ordina solo per i clienti che lo aspettano
