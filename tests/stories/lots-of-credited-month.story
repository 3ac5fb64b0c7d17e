# Goods of a month's invoice come back into the lots that left with them, also where its notes are numbers 9 and 10.
today 31/03/2026
steps deliver
    choose Archivi > Chiudi tutte le finestre
    choose Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: DT
    fill Cliente: C00001
    fill-cell 1 Articolo: CAF
    fill-cell 1 Quantità: #
steps of lot
    keys F3
    type #
    keys Return Ctrl+S
    keys F9 Return Return Escape
    see Da fatturare
begin in stockroom
choose Vendite > Tipi di documento
open 01
press Modifica
fill Ultimo numero: 8
keys Ctrl+S
see Salvato
choose Magazzino > Articoli
open CAF
press Modifica
fill Conto vendite: 40.01.001
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Movimenti di magazzino
keys Ctrl+N
fill Causale: ACQ
fill-cell 1 Articolo: CAF
fill-cell 1 Quantità: 20
keys F3
fill-cell 1 Lotto o matricola: OLD
fill-cell 1 Quantità: 10
fill-cell 1 Scadenza: 30/04/2026
fill-cell 2 Lotto o matricola: NEW
fill-cell 2 Quantità: 10
fill-cell 2 Scadenza: 30/06/2026
keys Ctrl+S Ctrl+S
see Salvato
do deliver: 3
do of lot: OLD
do deliver: 4
do of lot: NEW
choose Archivi > Chiudi tutte le finestre
choose Vendite > Fatturazione differita e stampa in serie
press Stampa
press Avvia
press Crea le fatture
keys Return
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
open Fattura differita
keys Ctrl+D
fill Tipo: NC
cell 1 Descrizione: DdT nr. 9 del 31/03/26
to-cell 2 Quantità
see lotto OLD
to-cell 4 Quantità
see lotto NEW
