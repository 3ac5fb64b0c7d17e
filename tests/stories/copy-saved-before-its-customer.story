# What was agreed with one customer isn't for the next one, also where the copy was saved before it got him.
today 20/03/2026
steps site
    fill Destinatario: Forno Verdi
    fill Indirizzo: Via Larga 3
    fill Località: Bologna
begin in counter
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: DT
fill Cliente: C00001
fill Pagamento: BB30
fill Sconto: 45
to-cell 1 Articolo
type-rows 1: MAC | 1
type-rows 1: TAZ | 2
fill-cell 1 Prezzo: 150
fill-cell 2 Sconto: 5
press Destinazione e trasporto
do site
press Riferimenti
fill Vostro ordine: PO 5
fill Riferimento 1: Sig. Verdi
press Righe
keys F9
open Altra merce
keys Return Return Escape
see Da fatturare
keys Ctrl+D Ctrl+S
open Altra merce
see Salvato
press Modifica
press Riferimenti
fill Vostro ordine: PO 9
press Righe
keys Ctrl+S
see Salvato
press Modifica
fill Cliente: C00002
see MAC, prezzo da 150 a 190
see TAZ, sconto da 5 a 0
keys Return
field Pagamento: BB
field Sconto:
cell 1 Prezzo: 190,00
cell 2 Sconto:
press Destinazione e trasporto
field Destinatario: Hotel Gabbiano
field Località:
press Riferimenti
field Vostro ordine: PO 9
field Riferimento 1:
press Righe

# He was a slip.
fill Cliente: C00001
field Pagamento: BB30
field Sconto: 45
cell 1 Prezzo: 150,00
cell 2 Sconto: 5
press Destinazione e trasporto
field Destinatario: Forno Verdi
field Località: Bologna
press Riferimenti
field Vostro ordine: PO 9
field Riferimento 1: Sig. Verdi
press Righe
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre

# A site that is typed in the copy stays, whoever is typed by a slip.
choose Vendite > Documenti di vendita
open Aurora
keys Ctrl+D
press Destinazione e trasporto
fill Destinatario: Forno Rossi
fill Indirizzo: Via Emilia 8
fill Località: Modena
press Righe
fill Cliente: C00002
keys Return
fill Cliente: C00001
cell 1 Prezzo: 150,00
press Destinazione e trasporto
field Destinatario: Forno Rossi
field Località: Modena
keys Ctrl+S
open Altra merce
see Salvato
choose Archivi > Chiudi tutte le finestre

# Two slips, of whom the second one pays in dollars: what was agreed comes back in euro.
choose Contabilità > Valute
open Dollaro USA
press Modifica
fill Cambio in euro: 1,25
keys Ctrl+S
close
choose Archivi > Clienti e fornitori
open Valfonda
press Modifica
press Condizioni
fill Valuta: US
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00001
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
fill-cell 1 Prezzo: 150
keys Ctrl+S
see Salvato
keys Ctrl+D Ctrl+S
see Salvato
press Modifica
fill Cliente: C00002
keys Return
cell 1 Prezzo: 190,00
fill Cliente: C00003
keys Return Return
cell 1 Prezzo: 237,50
fill Cliente: C00001
keys Return Return
cell 1 Prezzo: 150,00
