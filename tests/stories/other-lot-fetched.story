# Wool is invoiced with dye lot B11 and fetched from B12: that one has left, and B11 is still on the shelf.
today 31/03/2026
steps show
    choose Archivi > Chiudi tutte le finestre
    choose #
steps sell
    do show: Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: #
    fill Cliente: C00002
    fill-cell 1 Articolo: LANA
    fill-cell 1 Quantità: 20
steps lot
    to-cell 1 Quantità
    press Lotti…
    type #
    keys Return
    keys Ctrl+S
begin in counter
choose Manutenzione > Impostazioni dell'azienda
press Lotti
pick Gestisci i lotti nei carichi: Sì
pick Gestisci i lotti negli scarichi: Sì
press Salva
press Attiva
do show: Magazzino > Articoli
keys Ctrl+N
fill Codice: LANA
fill Descrizione: Lana merino 50 g
fill Unità di misura: PZ
fill Prezzo: 4,90
pick Gestione lotti: Sì
keys Ctrl+S
do show: Magazzino > Movimenti di magazzino
keys Ctrl+N
fill Causale: INIZ
fill-cell 1 Articolo: LANA
fill-cell 1 Quantità: 60
fill-cell 1 Valore unitario: 2,40
to-cell 1 Quantità
press Lotti…
fill-cell 1 Lotto o matricola: B11
fill-cell 1 Quantità: 30
fill-cell 2 Lotto o matricola: B12
fill-cell 2 Quantità: 30
keys Ctrl+S
keys Ctrl+S
see Salvat
do sell: FT
do lot: B11
keys F9 Return Return Escape
see Confermato
do sell: DT
do lot: B12
keys Ctrl+S
row 1: Della fattura 1 LANA
keys Return
see Salvat
do show: Magazzino > Lotti
row 1: LANA B11 30
row 2: LANA B12 10

# Two lots are invoiced. A part of one is fetched, and on a row of its own another lot in place of the rest.
do show: Magazzino > Movimenti di magazzino
keys Ctrl+N
fill Causale: INIZ
fill-cell 1 Articolo: LANA
fill-cell 1 Quantità: 10
fill-cell 1 Valore unitario: 2,40
do lot: B13
keys Ctrl+S
see Salvat
do sell: FT
fill-cell 1 Quantità: 10
do lot: B11
fill-cell 2 Articolo: LANA
fill-cell 2 Quantità: 6
to-cell 2 Quantità
press Lotti…
type B13
keys Return
keys Ctrl+S
keys F9 Return Return Escape
see Confermato
do sell: DT
fill-cell 1 Quantità: 7
do lot: B11
fill-cell 2 Articolo: LANA
fill-cell 2 Quantità: 9
to-cell 2 Quantità
press Lotti…
type B12
keys Return
keys Ctrl+S
keys Ctrl+S
row 1: Della fattura 2 LANA
keys Return
see Salvat
do show: Magazzino > Lotti
row 1: LANA B11 23
row 2: LANA B12 1
row 3: LANA B13 10

# The invoice is deleted: what was fetched has left all the same.
do show: Vendite > Documenti di vendita
open FT
close
press Elimina
press Elimina
do show: Magazzino > Lotti
row 1: LANA B11 23
row 2: LANA B12 1
row 3: LANA B13 10

# An invoice was another customer's, and eight of its pieces have left: they have their lot beside those that he is to get.
do sell: FT
fill-cell 1 Quantità: 10
do lot: B11
keys Ctrl+S
see Salvat
do sell: DT
fill-cell 1 Quantità: 8
do lot: B11
keys Ctrl+S
row 1: Di una bozza di fattura
keys Return
see Salvat
do show: Vendite > Documenti di vendita
open 59,78
press Modifica
fill Cliente: C00001
keys Ctrl+S
see Salvat
do show: Magazzino > Lotti
row 1: LANA B11 5
