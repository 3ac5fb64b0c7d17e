# A reseller passes a customer's order on to his distributor with Ctrl+=; the two know of each other.
today 19/03/2026
begin in counter
choose Manutenzione > Impostazioni del programma
keys Ctrl+Up
press Assistenza
fill FLGS: 256
press Salva
make file .local/share/norvo/EXCHANGE.CNF: distributore.fornitore = F00004
choose Vendite > Tabelle > Tipi di documento
keys Ctrl+N
fill Codice: 16
fill Descrizione: Ordine al distributore
pick Documento: Ordine a fornitore
keys Ctrl+S
close
close
choose Ordini > Ordini clienti
open Aurora
keys Ctrl+=
see Confermi la generazione dell'ordine a fornitore?
picture order-to-distributor-question
press Genera
see E' stato generato l'ordine a fornitore numero interno 1
keys Return
keys Ctrl+=
see Questo ordine ne ha già uno a fornitore, numero interno 1.
press Annulla
close
close
choose Ordini > Ordini a fornitori
rows 1
open Da confermare
cell 1 Articolo: TAZ
cell 1 Quantità: 50
picture order-to-distributor
quit
