# The customer's name is corrected between two deliveries: their invoice has the right one, and no place beside the notes.
today 31/03/2026
begin in counter
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Cliente: C00001
fill Tipo: DT
fill Data: 10/03/2026
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 2
keys F9 Return Return Escape
choose Archivi > Chiudi tutte le finestre
choose Archivi > Clienti e fornitori
open Bar Aurora
press Modifica
fill Ragione sociale: Bar Aurora Srl
keys Ctrl+S
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Cliente: C00001
fill Tipo: DT
fill Data: 12/03/2026
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 2
keys F9 Return Return Escape
close
choose Vendite > Fatturazione differita e stampa in serie
fill Data delle fatture: 31/03/2026
press Stampa
press Avvia
press Crea le fatture
keys Return
printed DdT nr. 1 del 10/03/26
not printed DdT nr. 1 del 10/03/26 | Bar Aurora
