# Who copies a quote, an order or an invoice is asked where prices or the customer's terms have changed since; a
# credit note takes back what was invoiced.
today 20/03/2026
begin in counter
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
fill-cell 2 Articolo: TAZ
fill-cell 2 Quantità: 2
fill-cell 2 Prezzo: 20
keys Ctrl+S
keys Ctrl+D
not see Le condizioni sono cambiate
close
press Abbandona
choose Vendite > Preventivi
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
keys F9 Return Return Escape
see Confermato
choose Archivi > Chiudi tutte le finestre

choose Magazzino > Articoli
open MAC
press Modifica
fill Prezzo: 250
keys Ctrl+S
choose Archivi > Chiudi tutte le finestre
choose Archivi > Clienti e fornitori
open Gabbiano
press Modifica
press Condizioni
fill Pagamento: RB3060
keys Ctrl+S
choose Archivi > Chiudi tutte le finestre

choose Ordini > Ordini clienti
open Gabbiano
keys Ctrl+D
not see Le condizioni sono cambiate
keys Ctrl+S
see Le condizioni sono cambiate: Pagamento.
keys Return
field Pagamento: RB3060
cell 1 Prezzo: 250,00
cell 2 Prezzo: 20,00
close

choose Vendite > Preventivi
open Gabbiano
keys Ctrl+D Ctrl+S
see Le condizioni sono cambiate: Pagamento.
keys Return
field Pagamento: RB3060
cell 1 Prezzo: 250,00
choose Archivi > Chiudi tutte le finestre
choose Ordini > Ordini clienti

# Who leaves the prices is asked again for another customer, and not at each copy.
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 7
keys Ctrl+S
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Articoli
open MAC
press Modifica
fill Prezzo: 260
keys Ctrl+S
choose Archivi > Chiudi tutte le finestre
choose Ordini > Ordini clienti
open 2.135,00
keys Ctrl+D Ctrl+S
see Le condizioni sono cambiate. Vuoi ricalcolare
see MAC, prezzo da 250 a 260
picture prices-of-today
press Lascia così
keys Ctrl+D Ctrl+S
see Salvato
cell 1 Prezzo: 250,00
keys Ctrl+D
fill Cliente: C00001
see Le condizioni sono cambiate
keys Return
cell 1 Prezzo: 260,00
close
press Abbandona
choose Archivi > Chiudi tutte le finestre

choose Vendite > Documenti di vendita
open Gabbiano
keys Ctrl+D
fill Tipo: NC
keys Ctrl+S
not see Le condizioni sono cambiate
not see 250,00
close
open FT
keys Ctrl+D Ctrl+S
see Le condizioni sono cambiate: Pagamento.
keys Return
field Pagamento: RB3060
cell 1 Prezzo: 260,00
choose Archivi > Chiudi tutte le finestre

# What was agreed in an order stays, also in the copy of its invoice.
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00002
fill Pagamento: BB
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
keys Ctrl+S
press Conferma
press Conferma
close
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Cliente: C00002
fill Da ordine n.: 1
field Pagamento: BB
keys F9 Return Return Escape
keys Ctrl+D Ctrl+S
see Salvato
field Pagamento: BB
choose Archivi > Chiudi tutte le finestre

# Return takes the prices of another day, too.
choose Magazzino > Articoli
open TAZ
press Modifica
press Vendita
fill Prossimo prezzo: 24
fill In vigore dal: 01/04/2026
keys Ctrl+S
choose Archivi > Chiudi tutte le finestre
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 1
cell 1 Prezzo: 22,50
fill Data: 01/04/2026
see Le condizioni sono cambiate
keys Return
cell 1 Prezzo: 24,00

# But not for a credit note: it takes back what was invoiced, on whatever day.
choose Archivi > Chiudi tutte le finestre
press Abbandona
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: FT
fill Cliente: C00002
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 1
keys F9 Return Return Escape
keys Ctrl+D
fill Tipo: NC
fill Data: 01/04/2026
not see Le condizioni sono cambiate
keys Ctrl+S
see Salvato
cell 1 Prezzo: 22,50
press Modifica
fill Data: 31/03/2026
fill Data: 02/04/2026
cell 1 Prezzo: 22,50

# Goods that an order had brought are a new sale, too: its old prices are asked about, but not what was typed.
choose Archivi > Chiudi tutte le finestre
press Abbandona
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 1
fill-cell 2 Articolo: ZUC
fill-cell 2 Quantità: 1
fill-cell 2 Prezzo: 7
keys F9 Return Escape F6
press Evadi
keys F9 Return Return Escape
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Articoli
open TAZ
press Modifica
fill Prezzo: 40
keys Ctrl+S
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
open DT
keys Ctrl+D Ctrl+S
see Le condizioni sono cambiate
keys Return
cell 1 Prezzo: 40,00
cell 2 Prezzo: 7,00
