# Who presents the bills of one customer, or prints some discount classes, reads on the paper that there are others.
today 31/03/2026
begin in billed
choose Vendite > Effetti
open 984,87
press Modifica
fill Nostra banca:
press Salva
choose Archivi > Chiudi tutte le finestre
choose Vendite > Assegnazione degli effetti
fill Cliente da: C00001
press Stampa
press Avvia
printed Salvo buon fine · Clienti da C00001

quit
begin in counter
choose Vendite > Classi di sconto
keys Ctrl+N
fill Cliente/fornitore: C00001
fill-cell 1 Articolo: MAC
fill-cell 1 Prezzo netto: 150
keys Ctrl+S
see Salvato
keys Escape
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Anagrafiche
pick Archivio: Classi di sconto
fill Numero da: 1
press Stampa
press Avvia
printed Numero da 1
printed MAC | Macinacaffè | 150,00
