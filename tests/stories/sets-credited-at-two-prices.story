# A month's invoice has a set at two prices, and one of its articles alone: whatever comes back costs what it did.
today 20/03/2026
steps deliver
    keys Ctrl+N
    fill Tipo: DT
    fill Cliente: C00001
    to-cell 1 Articolo
    type #
    keys Return Return
steps confirm
    keys F9 Return Return Escape
    see Da fatturare
steps deliver set
    do deliver: BAR
    keys Ctrl+S
    open Altra merce
    do confirm
    choose Archivi > Chiudi tutte le finestre
    choose Magazzino > Articoli
    open Corredo
    press Modifica
    fill Variazione: 10
    keys Ctrl+S
    see Salvato
    choose Archivi > Chiudi tutte le finestre
    choose Vendite > Documenti di vendita
begin in counter
choose Vendite > Documenti di vendita
do deliver: MAC
fill-cell 1 Quantità: 1
do confirm
do deliver set
do deliver set
choose Vendite > Fatturazione differita e stampa in serie
fill Data delle fatture: 20/03/2026
press Stampa
press Avvia
press Crea le fatture
see Fatture create: 1
keys Return
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita

# Alone, though the invoice has it in sets further down
keys Ctrl+N
fill Tipo: NC
fill Cliente: C00001
fill-cell 1 Articolo: MAC
cell 1 Prezzo: 190,00
keys Escape
press Abbandona

# Each set, whatever it costs by now, and whatever discount its customer has
choose Archivi > Chiudi tutte le finestre
choose Archivi > Clienti e fornitori
open Aurora
press Modifica
press Condizioni
fill Sconto: S2
keys Ctrl+S
see Salvat
choose Archivi > Chiudi tutte le finestre
choose Vendite > Documenti di vendita
keys End Return
see Fattura 1
keys Ctrl+D
fill Tipo: NC
fill Cliente: C00001
field Sconto:
cell 2 Prezzo: 190,00
cell 5 Prezzo: 45,00
cell 8 Prezzo: 49,50
