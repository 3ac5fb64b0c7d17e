# A home's own bed is here to be repaired, and has ours meanwhile. His goes home and ours comes back, on one delivery note: each is asked about.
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
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Movimenti di magazzino
keys Ctrl+N
fill Causale: TERE
fill Cliente/fornitore: C00002
fill-cell 1 Articolo: LET
fill-cell 1 Quantità: 1
press Lotti…
type x9
keys Return
fill-cell 1 Quantità: 1
keys Ctrl+S Ctrl+S
see Salvat
do type: DT
fill Causale: VIS
fill-cell 1 Articolo: LET
fill-cell 1 Quantità: 1
do number: l1
do issue
do type: DT
fill-cell 1 Articolo: LET
fill-cell 1 Quantità: 1
do number: x9
fill-cell 2 Articolo: LET
fill-cell 2 Quantità: -1
do number: l1
keys Ctrl+S
row 1: Sua, qui in riparazione LET
keys Return
see Qui resta: -1 LET
keys Return
see ha ancora LET, che è nostra
picture loaner
keys Escape
