# What was agreed with one customer isn't for the next one: the copy for him has his own site, terms and prices. What is
# typed in the copy stays.
today 20/03/2026
steps agreed
    to-cell 1 Articolo
    type-rows 1: MAC | 1
    type-rows 1: TAZ | 2
    type-rows 1: ZUC | 3
    fill-cell 1 Prezzo: 150
    fill-cell 2 Sconto: 5
    fill-cell 3 Prezzo: 20
steps site
    fill Destinatario: Forno Verdi
    fill Indirizzo: Via Larga 3
    fill Località: Bologna
steps own prices
    cell 1 Prezzo: 190,00
    cell 2 Sconto:
    cell 3 Prezzo: 26,00
begin in counter
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: DT
fill Cliente: C00001
fill Pagamento: BB30
fill Sconto: 45
do agreed
press Destinazione e trasporto
do site
press Riferimenti
fill Vostro ordine: PO 5
fill Riferimento 1: Sig. Verdi
fill Annotazioni: consegnare dal retro
press Righe
keys F9
open Altra merce
keys Return Return Escape
see Da fatturare
keys Ctrl+D
fill Cliente: C00001
not see Le condizioni sono cambiate
field Sconto: 45
cell 1 Prezzo: 150,00
fill Cliente: C00002
see MAC, prezzo da 150 a 190
see TAZ, sconto da 5 a 0
see ZUC, prezzo da 20 a 26
picture copy-for-another
keys Return
field Pagamento: BB
field Sconto:
do own prices
press Destinazione e trasporto
field Destinatario: Hotel Gabbiano
field Località:
press Riferimenti
field Vostro ordine:
field Riferimento 1:
field Annotazioni:
press Righe
keys Ctrl+S
see Salvato
do own prices
choose Archivi > Chiudi tutte le finestre

# What is typed in the copy before its customer is for him.
choose Vendite > Documenti di vendita
open Aurora
keys Ctrl+D
fill Sconto: 3
fill-cell 1 Prezzo: 170
press Riferimenti
fill Vostro ordine: PO 9
press Destinazione e trasporto
fill Destinatario: Forno Rossi
press Righe
fill Cliente: C00002
keys Return
field Sconto: 3
field Pagamento: BB
cell 1 Prezzo: 170,00
cell 2 Sconto:
cell 3 Prezzo: 26,00
press Riferimenti
field Vostro ordine: PO 9
field Riferimento 1:
press Destinazione e trasporto
field Destinatario: Forno Rossi
field Località:
choose Archivi > Chiudi tutte le finestre
press Abbandona

choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00001
fill Vostro ordine: PO 5
fill Sconto: 45
do agreed
press Consegna e trasporto
do site
press Righe
keys Ctrl+S
see Salvato
keys Ctrl+D
fill Cliente: C00003
keys Return
field Vostro ordine:
field Sconto:
do own prices
press Consegna e trasporto
field Località: Valfonda
choose Archivi > Chiudi tutte le finestre
press Abbandona

choose Vendite > Preventivi
keys Ctrl+N
fill Cliente: C00001
fill Sconto: 45
do agreed
press Consegna e trasporto
do site
press Righe
keys Ctrl+S
see Salvato
keys Ctrl+D
fill Cliente: C00003
keys Return
field Sconto:
do own prices
press Consegna e trasporto
field Località: Valfonda
choose Archivi > Chiudi tutte le finestre
press Abbandona

# A supplier's price stays where no card has one, and the goods still come to us.
choose Ordini > Ordini a fornitori
keys Ctrl+N
fill Fornitore: F00004
fill Sconto: 10
to-cell 1 Articolo
type-rows 1: MAC | 5 | 80
press Consegna e fattura
fill Destinatario: Magazzino di Modena
press Righe
keys Ctrl+S
see Salvato
keys Ctrl+D
fill Fornitore: F00005
field Sconto:
cell 1 Prezzo: 80,00
press Consegna e fattura
field Destinatario: Magazzino di Modena

# A payment that his card doesn't have stays, and so does who delivers.
keys Escape
press Abbandona
choose Archivi > Chiudi tutte le finestre
choose Archivi > Clienti e fornitori
open Gabbiano
press Modifica
press Condizioni
fill Pagamento:
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: FT
fill Cliente: C00001
fill Pagamento: BB30
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
press Destinazione e trasporto
pick Trasporto a cura del: Mittente
keys Ctrl+S
open Altra merce
see Salvato
keys Ctrl+D
fill Cliente: C00002
field Pagamento: BB30
press Destinazione e trasporto
field Trasporto a cura del: Mittente
keys Ctrl+S
open Altra merce
see Salvato
press Scadenze

# The rate of VAT that was typed is the goods', whoever buys them. A slip in the customer takes nothing away.
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: FT
fill Cliente: C00001
fill Pagamento: BB30
fill Sconto: 5
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 2
fill-cell 1 Prezzo: 150
fill-cell 1 IVA: 4
press Destinazione e trasporto
do site
press Riferimenti
fill Vostro ordine: PO 77
press Righe
field Totale: 296,40
keys Ctrl+S
see Salvato
keys Ctrl+D
fill Cliente: C00002
see MAC, prezzo da 150 a 190
keys Return
field Totale: 395,20
fill Cliente: C00001
field Totale: 296,40
field Pagamento: BB30
cell 1 Prezzo: 150,00
cell 1 IVA: 4
press Destinazione e trasporto
field Destinatario: Forno Verdi
field Località: Bologna
press Riferimenti
field Vostro ordine: PO 77
press Righe
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre

# A job at a lump sum: what costs nothing beside it does so for anybody.
choose Vendite > Preventivi
keys Ctrl+N
fill Cliente: C00001
to-cell 1 Articolo
type-rows 1: MAC | 1
type-rows 1: TAZ | 10
fill-cell 1 Prezzo: 150
fill-cell 2 Prezzo: 0
keys Ctrl+S
see Salvato
keys Ctrl+D
fill Cliente: C00002
see MAC, prezzo da 150 a 190
not see TAZ
keys Return
cell 1 Prezzo: 190,00
cell 2 Prezzo:
