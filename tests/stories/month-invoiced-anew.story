# The price on a month's invoice was wrong. The goods were eaten, and their lot has expired: whoever corrects it is told how to leave them where they are.
today 31/03/2026
steps copy
    choose Archivi > Chiudi tutte le finestre
    choose Vendite > Documenti di vendita
    open Fattura differita
    keys Ctrl+D
steps issue
    keys F9 Return Return Escape
    see Confermato
begin in stockroom
choose Magazzino > Articoli
open CAF
press Modifica
fill Conto vendite: 40.01.001
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Movimenti di magazzino
keys Ctrl+N
fill Data: 05/03/2026
fill Causale: ACQ
fill-cell 1 Articolo: CAF
fill-cell 1 Quantità: 20
keys F3
type A1
keys Return
fill-cell 1 Scadenza: 20/03/2026
keys Ctrl+S Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: DT
fill Data: 10/03/2026
fill Cliente: C00001
fill-cell 1 Articolo: CAF
fill-cell 1 Quantità: 5
keys Shift+F3
keys F9 Return Return Escape
see Da fatturare
choose Archivi > Chiudi tutte le finestre
choose Vendite > Fatturazione differita e stampa in serie
press Stampa
press Avvia
press Crea le fatture
keys Return
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
open Fattura differita
close
press Elimina
see se la merce resta al cliente, togli da tutte e due la Causale
keys Return
do copy
fill Tipo: NC
fill Causale:
do issue
do copy
fill Causale:
fill-cell 1 Prezzo: 17
do issue
choose Archivi > Chiudi tutte le finestre
choose Magazzino > Articoli
row 2: CAF 15
