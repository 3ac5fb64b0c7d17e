# Gloves and syringes are kept by the box, and ordered by the carton of ten. Who types 10 and 30 without a unit may mean ten cartons and thirty boxes.
today 05/10/2026
steps show
    choose Archivi > Chiudi tutte le finestre
    choose #
    keys Ctrl+N
steps article
    do show: Magazzino > Articoli
    fill Codice: #
    fill Descrizione: In scatole
    fill Unità di misura: SC
    fill Seconda unità: CT
    fill Che contiene: 10
    fill Prezzo: 6
    keys Ctrl+S
    see Salvat
steps two
    fill-cell 1 Articolo: GUA
    fill-cell 2 Articolo: SIR
steps order
    do show: Ordini > Ordini clienti
    fill Cliente: C00002
    do two
    fill-cell 1 U.m.: CT
    fill-cell 1 Prezzo: 50
    fill-cell 2 U.m.: #
steps confirm
    keys F9 Return Escape
    see Confermato
steps note
    do show: Vendite > Documenti di vendita
    fill Tipo: DT
    fill Cliente: C00002
    do two
    fill-cell 1 Quantità: 10
    fill-cell 2 Quantità: 30
    keys Ctrl+S
begin in counter
choose Magazzino > Articoli
do article: GUA
do article: SIR
do order: CT
fill-cell 1 Quantità: 40
fill-cell 2 Quantità: 40
do confirm
do note
picture each-article-in-its-unit
row 1: Ordinata: 10 CT, 30 CT
row 2: Ordinata: 10 SC, 30 SC
row 3: Ordinata: 10 CT, 30 SC
row 4: Ordinata: 10 SC, 30 CT
row 5: Altra merce
open 10 CT, 30 SC
see Salvato
cell 1 U.m.: CT
cell 1 Quantità: 10
cell 2 U.m.: SC
cell 2 Quantità: 30
keys F9 Return Return Escape
see Da fatturare

# An order of just these says which is which, and comes before an older one
do order: SC
fill-cell 1 Quantità: 10
fill-cell 2 Quantità: 30
do confirm
do note
row 1: Ordinata: 10 CT, 30 SC Ordine 2 del
keys Return
see Salvato
keys F9 Return Return Escape
see Da fatturare

# One article in both units: as many cartons as boxes
do order: SC
fill-cell 1 Quantità: 10
fill-cell 2 Articolo: GUA
fill-cell 2 Quantità: 10
do confirm
do note
keys Escape
fill-cell 2 Articolo: GUA
fill-cell 2 Quantità: 10
keys Ctrl+S
row 1: Ordinata: 10 CT, 10 SC Ordine 3 del
keys Return
see Salvato
cell 1 U.m.: CT
cell 2 U.m.: SC
field Merce: 560,00
keys F9 Return Return Escape
see Da fatturare

# After New Year numbers begin again
quit
today 15/01/2027
start again COUNTER
choose Manutenzione > Apri un nuovo esercizio…
press Procedi
press Avvia
see Il nuovo esercizio è aperto
keys Return
choose Magazzino > Articoli
do order: CT
fill-cell 1 Quantità: 20
fill-cell 2 Articolo:
do confirm
do note
keys Escape
fill-cell 1 U.m.: CT
fill-cell 1 Quantità: 45
fill-cell 2 Articolo:
keys Ctrl+S
row 1: Ordinata, da consegnare Ordini 1/2026, 1/2027: 50 CT
