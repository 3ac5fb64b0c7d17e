# A template that was filled from an order has its goods and terms; the order is delivered, and its deposit deducted, once.
today 12/03/2026
begin in counter
choose Ordini > Ordini clienti
open Aurora
press Modifica
press Spese e acconti
fill Caparra: 50
keys Ctrl+S
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
choose Modifica > Scheda modello…
fill Tipo: DT
fill Cliente: C00001
fill Da ordine n.: 1
keys Return
press Spese e acconti
field Caparra: 50,00
keys Ctrl+S
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
keys Ctrl+N
choose Modifica > Riempi dal modello
field Da ordine n.:
cell 1 Quantità: 50
field Dopo: 20
press Spese e acconti
field Caparra:
keys F9
open Altra merce
keys Return Return Escape
see Da fatturare
choose Archivi > Chiudi tutte le finestre
choose Ordini > Ordini clienti
open Aurora
field Evaso:

# The goods of a template cost what they do today; what was typed there stays.
choose Archivi > Chiudi tutte le finestre
choose Ordini > Ordini clienti
choose Modifica > Scheda modello…
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
fill-cell 2 Articolo: TAZ
fill-cell 2 Quantità: 10
fill-cell 2 Prezzo: 20
keys Ctrl+S
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Articoli
open MAC
press Modifica
fill Prezzo: 200
keys Ctrl+S
choose Archivi > Chiudi tutte le finestre
choose Ordini > Ordini clienti
keys Ctrl+N
choose Modifica > Riempi dal modello
cell 1 Prezzo: 190,00
keys F9
see Le condizioni sono cambiate
see MAC, prezzo da 190 a 200
not see TAZ
keys Return
see 200,00
kill

begin in stockroom
choose Magazzino > Movimenti di magazzino
choose Modifica > Scheda modello…
fill Da ordine n.: 1
field Cliente/fornitore: F00004
keys Ctrl+S
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Movimenti di magazzino
keys Ctrl+N
choose Modifica > Riempi dal modello
field Da ordine n.:
field Cliente/fornitore: F00004
fill-cell 1 Quantità: 3
keys Ctrl+S
open Altra merce
see Salvato: Carico 1
choose Archivi > Chiudi tutte le finestre
choose Ordini > Ordini a fornitori
row 1: 03/03/2026 Confermato
quit

# What was typed there comes each time.
begin in emilia
choose Vendite > Documenti di vendita
choose Modifica > Scheda modello…
fill Tipo: DT
press Spese e acconti
fill Contrassegno: 50
keys Ctrl+S
keys Ctrl+N
choose Modifica > Riempi dal modello
press Spese e acconti
field Contrassegno: 50,00
