# The note said one size, the parcel had another one of the same order: it leaves once, on the order's terms.
today 12/03/2026
begin in counter
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: DT
fill Cliente: C00001
fill Da ordine n.: 1
keys Return
to-cell 1 Articolo
keys Ctrl+E
fill-cell 1 Quantità: 10
keys F9 Return Return Escape
see DdT 1
press Modifica
fill-cell 1 Articolo: MAC
fill-cell 1 Articolo: TAZ
cell 1 Quantità: 10
cell 1 Prezzo: 22,50
cell 1 Sconto: 10
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre
choose Ordini > Ordini clienti
open Aurora
cell 1 Da evadere: 40
cell 2 Da evadere: 30

# Who types ahead has the quantity that he typed. Nothing comes from an order that is another customer's.
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
open Aurora
press Modifica
to-cell 1 Articolo
type ZUC
keys Return 3 Return
cell 1 Quantità: 3
cell 1 Articolo: ZUC
see ZUC viene dall'ordine 1
fill Cliente: C00002
press Continua
fill-cell 1 Articolo: TAZ
cell 1 Sconto:
not see TAZ viene
