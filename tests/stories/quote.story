# A quote is typed as an invoice is, printed, revised, and copied for somebody who is no customer yet.
today 31/03/2026
begin in counter
choose Vendite > Preventivi
keys Ctrl+N
field Revisione: 01
type C00002
keys Return
type TAZ
keys Return
type 10
keys Return
type BAR
keys Return
type 1
keys Return
type scaffale
keys Return
type Scaffale su misura
keys Return
type 2
keys Return
type 150
keys Return
cell 3 IVA: 22
cell 2 Descrizione: Corredo per bar
cell 2 Prezzo: 99,00
cell 3 Articolo: SCAFFALE
to-cell 3 Quantità
keys F7
type in rovere
press OK
cell 4 Descrizione: in rovere
fill Valido fino al: 30/04/2025
see La data finale viene prima di quella iniziale
fill Valido fino al: 30/04/2026
field Totale: 761,28
picture quote
keys F9
press Avvia
printed Preventivo 1
printed SCAFFALE | Scaffale su misura | 2 | 150,00 | 300,00
printed 30/04/2026
printed Totale | 761,28 €
picture of page quote-print
close
see In attesa

keys F6
field Revisione: 02
keys Ctrl+F6
field Revisione: 02.01
pick Stato: Accettato
keys Ctrl+S
see Preventivo 1 rev. 02.01
press Cliente
picture quote-party
press Consegna e trasporto
picture quote-transport
press Spese e recapito
picture quote-expenses
press Riferimenti
picture quote-references
press Righe

keys Ctrl+D
field Revisione: 01
field Numero: 2
fill Cliente:
press Cliente
fill Ragione sociale: Osteria del Ponte
keys Ctrl+S
see Salvato: Preventivo 2
kill

start again COUNTER
choose Vendite > Preventivi
row 1: Gabbiano 761,28 Accettato
row 2: Osteria 761,28 In attesa
picture quotes-list
keys Ctrl+N
to-cell 1 Articolo
type TA
keys F4
open Tazzine
cell 1 Articolo: TAZ
# a name stands for its article, as on an invoice, also in place of another article
keys Return
cell 1 Descrizione: Tazzine
to-cell 1 Articolo
type zucchero
keys Return
cell 1 Articolo: ZUC
cell 1 Descrizione: Zucchero
cell 1 Prezzo: 26,00
kill

# One that is dated anew holds for as many days as it did.
start again COUNTER
choose Vendite > Preventivi
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
fill Valido fino al: 10/04/2026
keys Ctrl+S
today 20/05/2026
press Modifica
fill Data: 20/05/2026
field Valido fino al: 30/05/2026
keys Ctrl+S
