# Who copies an invoice, an order or an entry of a customer that has been deleted since reads so: nobody could enter his
# money. A credit note for his invoice is still made.
today 31/03/2026
begin in counter
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Cliente: C00001
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 2
keys F9 Return Return Escape
see Confermato
close
choose Archivi > Clienti e fornitori
open Aurora
keys Escape
press Elimina
press Segna
close

choose Vendite > Documenti di vendita
open Aurora
keys Ctrl+D Ctrl+S
see Cliente: Questo codice è stato eliminato dall'archivio
fill Tipo: NC
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre

choose Ordini > Ordini clienti
open Aurora
keys Ctrl+D Ctrl+S
see Cliente: Questo codice è stato eliminato dall'archivio
keys Escape
press Abbandona
choose Archivi > Chiudi tutte le finestre

choose Contabilità > Prima nota
open Aurora
keys Ctrl+D
fill Documento n.: 9
keys Ctrl+S
see Cliente/fornitore: Questo codice è stato eliminato dall'archivio
