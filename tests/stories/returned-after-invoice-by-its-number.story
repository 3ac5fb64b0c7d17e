# A nursing home got one bed at 1.050,00 and another at 1.200,00, and has paid both with the month's invoice. Whichever comes back is credited as it was sold. Of three beds on one invoice two were presents: each is credited for what it cost itself.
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
make file giacenze.csv: Articolo|Lotto|Quantità|Valore unitario;LET|L1|1|800;LET|L2|1|800;LET|L3|1|800;LET|L4|1|800;LET|L5|1|800;LET|L6|3|800
choose Manutenzione > Importa…
pick Archivio: Movimenti di magazzino
file ~/giacenze.csv
press Importa
press Avvia
see Errori: 0
keys Return
do type: DT
fill-cell 1 Articolo: LET
fill-cell 1 Quantità: 1
fill-cell 1 Prezzo: 1050
do number: l1
do issue
see Da fatturare
do type: DT
fill-cell 1 Articolo: LET
fill-cell 1 Quantità: 1
do number: l2
do issue
see Da fatturare
choose Archivi > Chiudi tutte le finestre
choose Vendite > Fatturazione differita e stampa in serie
fill Data delle fatture: 05/10/2026
press Stampa
press Avvia
press Crea le fatture
keys Escape

do type: NC
fill-cell 1 Articolo: LET
fill-cell 1 Quantità: 1
cell 1 Prezzo: 1200,00
do number: l1
cell 1 Prezzo: 1050,00
do other number: l2
cell 1 Prezzo: 1200,00
keys Escape
press Abbandona

do type: FT
fill-cell 1 Articolo: LET
fill-cell 1 Quantità: 1
fill-cell 1 Prezzo: 1100
do number: l3
fill-cell 2 Articolo: LET
fill-cell 2 Quantità: 1
fill-cell 2 Prezzo: 0
do number: l4
fill-cell 3 Articolo: LET
fill-cell 3 Quantità: 1
fill-cell 3 Prezzo: 0
do number: l5
keys F9
press Continua
keys Return Return Escape
see Confermato
do type: NC
fill-cell 1 Articolo: LET
fill-cell 1 Quantità: 1
do number: l3
cell 1 Prezzo: 1100,00
do other number: l4
cell 1 Prezzo:
keys Escape
press Abbandona

# One lot left by two rows, and most of it was paid.
do type: FT
fill-cell 1 Articolo: LET
fill-cell 1 Quantità: 1
fill-cell 1 Prezzo: 0
do number: l6
fill-cell 2 Articolo: LET
fill-cell 2 Quantità: 2
fill-cell 2 Prezzo: 900
do number: l6
keys F9
press Continua
keys Return Return Escape
see Confermato
do type: NC
fill-cell 1 Articolo: LET
fill-cell 1 Quantità: 1
do number: l6
cell 1 Prezzo: 900,00
