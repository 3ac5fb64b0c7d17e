# Whoever has bought at the counter wants an invoice in his name: the receipt is copied for him, and the goods have left once. An advance of his stays for what he buys next.
today 31/03/2026
begin in receipts
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: FT
fill Cliente: C00002
fill-cell 1 Articolo: #
fill-cell 1 Descrizione: Acconto riparazione
fill-cell 1 Quantità: 1
fill-cell 1 Prezzo: 50
fill-cell 1 IVA: 22
keys F9 Return Return Escape
see Confermato
keys Ctrl+N
fill Tipo: RF
fill Cliente: CBANCO
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
keys F9 Return Return Escape
see Confermato
keys Ctrl+D
fill Tipo: FT
fill Cliente: C00002
keys Ctrl+S
row 1: Della ricevuta 1
keys Return
see Salvato
keys F9 Return Return Escape
see Fattura 2
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Articoli
open MAC
field Giacenza: 5
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
open RF
close
press Elimina
see Questa ricevuta è stata fatturata
keys Return
