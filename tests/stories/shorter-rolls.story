# Two rolls of 50 m are ordered, and measure 97,4 m. Nobody will send the rest: the order is done, for a customer
# and for a supplier.
today 05/10/2026
steps close
    choose Archivi > Chiudi tutte le finestre
steps note
    do close
    choose Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: DT
    fill Cliente: C00002
    fill-cell 1 Articolo: TEN
begin in stockroom
choose Magazzino > Articoli
keys Ctrl+N
fill Codice: TEN
fill Descrizione: Tenda di lino
fill Unità di misura: MT
fill Seconda unità: RT
fill Che contiene: 50
fill Prezzo: 18
keys Ctrl+S
see Salvat
do close
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: TEN
fill-cell 1 Quantità: 2
fill-cell 1 U.m.: RT
fill-cell 1 Prezzo: 800
keys F9 Return Escape
see Confermato

# One roll, and then the other.
do note
fill-cell 1 U.m.: MT
fill-cell 1 Quantità: 48,5
keys Ctrl+S
row 1: Ordinata
keys Return
see Salvat
keys F9 Return Return Escape
do note
fill-cell 1 U.m.: MT
fill-cell 1 Quantità: 48,9
keys Ctrl+S
row 1: Ordinata
keys Return
see Ordinati: 2 RT di TEN. Con questi 48,9 MT è tutto, o ne consegnerai ancora?
press È tutto
see Salvat
do note
fill-cell 1 U.m.: MT
fill-cell 1 Quantità: 30
cell 1 Importo: 540,00
keys Escape
press Abbandona
do close
choose Magazzino > Articoli
open Tenda

# Measured again, and a little longer: nothing is missing now that wasn't before.
do close
choose Vendite > Documenti di vendita
open Da confermare
press Modifica
fill-cell 1 Quantità: 49
keys Ctrl+S
see Salvat
do close
choose Ordini > Ordini clienti
not see Evaso in parte

# Without the second one the order waits again. What is corrected is asked about anew.
do close
choose Vendite > Documenti di vendita
open Da confermare
press Modifica
fill-cell 1 Quantità: 20
keys Ctrl+S
see Salvat
do close
choose Ordini > Ordini clienti
see Evaso in parte

# A supplier's rolls, of which he hasn't got the third
do close
choose Ordini > Ordini a fornitori
keys Ctrl+N
fill Fornitore: F00005
fill-cell 1 Articolo: TEN
fill-cell 1 Quantità: 3
fill-cell 1 U.m.: RT
fill-cell 1 Prezzo: 400
fill-cell 1 Non evadibile: 1
keys F9 Return Escape
do close
choose Magazzino > Movimenti di magazzino
keys Ctrl+N
fill Causale: ACQ
fill Cliente/fornitore: F00005
fill-cell 1 Articolo: TEN
fill-cell 1 Quantità: 97,4
keys Ctrl+S
row 1: Ordinata
keys Return
see o ne arriverà ancora?
keys Return
see Salvat
do close
choose Ordini > Ordini a fornitori
row 2: Evaso
not see Evaso in parte
do close
choose Magazzino > Movimenti di magazzino
open F00005
press Modifica
fill-cell 1 Quantità: 98
keys Ctrl+S
see Salvat
do close
choose Ordini > Ordini a fornitori
row 2: Evaso
not see Evaso in parte

# It comes after all, and is a little shorter too. This time the rest will come.
do close
choose Ordini > Ordini a fornitori
open Officina Belli
press Modifica
fill-cell 1 Non evadibile: 0
keys Ctrl+S
see Salvat
do close
choose Magazzino > Movimenti di magazzino
keys Ctrl+N
fill Causale: ACQ
fill Cliente/fornitore: F00005
fill-cell 1 Articolo: TEN
fill-cell 1 Quantità: 48
keys Ctrl+S
row 1: Ordinata
keys Return
see Ordinati: 3 RT di TEN. Con questi 48 MT è tutto, o ne arriverà ancora?
press Ne manca ancora
see Salvat
do close
choose Ordini > Ordini a fornitori
see Evaso in parte

# Bottles are counted: whoever delivers 20 of 24 isn't asked, and owes four.
do close
choose Magazzino > Articoli
keys Ctrl+N
fill Codice: BOT
fill Descrizione: Bottiglia
fill Unità di misura: PZ
fill Seconda unità: CS
fill Che contiene: 12
fill Prezzo: 5
keys Ctrl+S
do close
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00001
fill-cell 1 Articolo: BOT
fill-cell 1 Quantità: 2
fill-cell 1 U.m.: CS
keys F9 Return Escape
press Evadi…
press Evadi
fill Tipo: DT
fill-cell 1 U.m.: PZ
fill-cell 1 Quantità: 20
keys Ctrl+S
see Salvat
