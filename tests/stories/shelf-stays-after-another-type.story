# Goods leave the shop, deposit 02, and the document's type or reason is put right afterwards: they left the main one, on a page that nobody looks at again. A reason that sends them elsewhere still does.
today 31/03/2026
steps leaves from 02
    press Riferimenti
    field Dal deposito: 02
    press Righe
begin in counter
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: FT
fill Cliente: C00002
press Riferimenti
fill Dal deposito: 02
press Righe
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
fill Tipo: DT
do leaves from 02
fill Causale: OMAG
do leaves from 02
fill Causale: VIS
press Riferimenti
field Dal deposito: 02
field Al deposito: 05
keys Escape
press Abbandona
choose Archivi > Chiudi tutte le finestre

choose Ordini > Ordini a fornitori
keys Ctrl+N
fill Fornitore: F00004
press Trasporto e arrivo
fill Al deposito: 02
press Righe
fill Causale: RETC
press Trasporto e arrivo
field Al deposito: 02
keys Escape
press Abbandona
choose Archivi > Chiudi tutte le finestre

choose Magazzino > Movimenti di magazzino
keys Ctrl+N
fill Causale: ACQ
fill Deposito: 02
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 5
fill Causale: RETC
field Deposito: 02
fill Causale: TERE
field Deposito: 50
