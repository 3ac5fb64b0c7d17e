# A faulty bed is exchanged for its like, which has become dearer since: the customer pays nothing.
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
do type: DT
fill-cell 1 Articolo: LET
fill-cell 1 Quantità: -1
do number: l1
fill-cell 2 Articolo: LET
fill-cell 2 Quantità: 1
do number: l2
cell 2 Prezzo: 1050,00
field Totale:
to-cell 2 Quantità
see cambio, al prezzo di ciò che torna
picture exchanged-for-its-like

# Two leave for one: somebody has bought them.
fill-cell 2 Quantità: 2
cell 2 Prezzo: 1200,00
not see cambio
fill-cell 2 Quantità: 1
cell 2 Prezzo: 1050,00

# The other customer has never had one.
fill Cliente: C00001
keys Return
cell 1 Prezzo: 1.200,00
cell 2 Prezzo: 1.200,00
fill Cliente: C00002
keys Return
cell 1 Prezzo: 1.050,00
cell 2 Prezzo: 1.050,00

# What is typed stays.
fill-cell 2 Prezzo: 1100
fill-cell 1 Quantità: -2
fill-cell 1 Quantità: -1
cell 2 Prezzo: 1.100,00
keys Escape
press Abbandona

# The new one is typed first. Its number tells which sale comes back.
do type: FT
fill-cell 1 Articolo: LET
fill-cell 1 Quantità: 1
do number: l2
do issue
do type: DT
fill-cell 1 Articolo: LET
fill-cell 1 Quantità: 1
do number: l3
cell 1 Prezzo: 1200,00
fill-cell 2 Articolo: LET
fill-cell 2 Quantità: -1
do number: l1
cell 2 Prezzo: 1050,00
cell 1 Prezzo: 1.050,00
keys Ctrl+S
see Salvat

# Opened again: two leave for one after all.
press Modifica
fill-cell 1 Quantità: 2
cell 1 Prezzo: 1200,00
fill-cell 1 Quantità: 1
cell 1 Prezzo: 1050,00
keys Escape
press Abbandona

# By the office's credit note it is the other way round.
do type: NC
fill-cell 1 Articolo: LET
fill-cell 1 Quantità: 1
do number: l1
fill-cell 2 Articolo: LET
fill-cell 2 Quantità: -1
cell 2 Prezzo: 1050,00
field Totale:
