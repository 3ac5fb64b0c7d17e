# A nursing home bought one bed at 1.050,00 and another at 1.200,00. Whichever comes back is credited as it was sold: its serial number tells. Below the row stands which sale it was.
today 05/10/2026
steps type
    choose Archivi > Chiudi tutte le finestre
    choose Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: #
    fill Cliente: C00002
steps number
    press Lotti…
    type #
    keys Return Ctrl+S
steps other number
    press Lotti…
    fill-cell 1 Lotto o matricola: #
    fill-cell 1 Quantità: 1
    keys Ctrl+S
steps issue
    keys F9 Return Return Escape
    see Confermato
begin in emilia
choose Manutenzione > Impostazioni dell'azienda
press Archivio
press Lotti
pick Gestisci i lotti nei carichi: Sì
pick Gestisci i lotti negli scarichi: Sì
press Salva
press Attiva
choose Archivi > Chiudi tutte le finestre
make file articoli.csv: Codice|Descrizione|UM|IVA|Prezzo|A magazzino|Gestione lotti;LET|Letto ospedaliero|PZ|4|1200,00|Sì|Sì
choose Manutenzione > Importa…
pick Archivio: Articoli
file ~/articoli.csv
press Importa
press Avvia
see Errori: 0
keys Return
choose Archivi > Chiudi tutte le finestre
make file giacenze.csv: Articolo|Lotto|Quantità|Valore unitario;LET|L1|1|800;LET|L2|1|800;LET|L3|1|800
choose Manutenzione > Importa…
pick Archivio: Movimenti di magazzino
file ~/giacenze.csv
press Importa
press Avvia
see Errori: 0
keys Return
do type: FT
fill-cell 1 Articolo: LET
fill-cell 1 Quantità: 1
fill-cell 1 Prezzo: 1050
do number: l1
do issue
do type: FT
fill-cell 1 Articolo: LET
fill-cell 1 Quantità: 1
do number: l2
do issue

do type: NC
fill-cell 1 Articolo: LET
fill-cell 1 Quantità: 1
cell 1 Prezzo: 1200,00
do number: l1
cell 1 Prezzo: 1050,00
field Totale: 1.092,00
to-cell 1 Quantità
see ultimo prezzo 1050,00, n. 1 del 05/10/26 · lotto L1
picture returned-by-its-number

# The other one was meant, and then the first all the same.
do other number: l2
cell 1 Prezzo: 1.200,00
do other number: l1
cell 1 Prezzo: 1.050,00

# A slip with the customer leaves no trace.
fill Cliente: C00001
keys Return
cell 1 Prezzo: 1.200,00
fill Cliente: C00002
keys Return
cell 1 Prezzo: 1.050,00
keys Ctrl+S
see Salvat

# What is typed stays.
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
open NC
keys Ctrl+D
fill-cell 1 Prezzo: 900
do number: l1
cell 1 Prezzo: 900,00
keys Escape
press Abbandona

# On a delivery note the number is typed the same way.
do type: DT
fill-cell 1 Articolo: LET
fill-cell 1 Quantità: -1
cell 1 Prezzo: 1200,00
do number: l1
cell 1 Prezzo: 1050,00
fill-cell 1 Quantità: 1
cell 1 Prezzo: 1200,00
keys Escape
press Abbandona

# Both on one row have one price: it is in doubt.
do type: NC
fill-cell 1 Articolo: LET
fill-cell 1 Quantità: 2
press Lotti…
type l1
keys Return
fill-cell 1 Quantità: 1
fill-cell 2 Lotto o matricola: L2
fill-cell 2 Quantità: 1
keys Ctrl+S
to-cell 1 Quantità
see venduti a prezzi diversi: una riga per ciascuno · lotti L1, L2
picture returned-at-two-prices
