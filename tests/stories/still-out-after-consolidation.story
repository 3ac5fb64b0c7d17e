# Machines are out on trial, and a customer's is here for repair, when the year's movements are consolidated: it stays known who has what, also of whom one came back in January.
today 31/03/2026
steps show
    choose Archivi > Chiudi tutte le finestre
    choose #
steps lend to
    do show: Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: DT
    fill Cliente: #
    fill Causale: VIS
    fill-cell 1 Articolo: MAC
    fill-cell 1 Quantità: 2
    keys F9 Return Return Escape
    see Confermato
steps sell to
    do show: Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: FT
    fill Cliente: #
    fill-cell 1 Articolo: MAC
    fill-cell 1 Quantità: 1
    keys Ctrl+S
steps consolidate
    choose Magazzino > Schede degli articoli
    pick Tipo di stampa: Definitiva
    press Stampa
    keys Shift+Ctrl+Return
    press OK
    press Rendi definitiva
    do show: Vendite > Elenco dei documenti
    pick Documenti: Tutti
    pick Quali: Tutti
    pick Elimina i DdT confermati da non fatturare: Sì
    press Stampa
    press Stampa ed elimina
    press Avvia
    keys Return
    do show: Magazzino > Consolidamento delle giacenze
    press Consolida
    press Avvia
    see Movimenti consolidati
    keys Return
begin in counter
choose Magazzino > Articoli
do lend to: C00001
do lend to: C00002
do show: Magazzino > Movimenti di magazzino
keys Ctrl+N
fill Causale: TERE
fill Cliente/fornitore: C00003
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
keys Ctrl+S
see Salvato
quit

today 15/01/2027
start again COUNTER
choose Manutenzione > Apri un nuovo esercizio…
press Procedi
press Avvia
keys Return
choose Magazzino > Movimenti di magazzino
keys Ctrl+N
keys Ctrl+3
fill Causale: VIS
fill Cliente/fornitore: C00001
fill Dal deposito: 05
fill Al deposito: 01
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 2
keys Ctrl+S
see Salvato
do show: Archivi > Cambia esercizio
do consolidate
do show: Archivi > Cambia esercizio
choose Magazzino > Movimenti di magazzino
open Gabbiano
field Data: 01/01/2027
picture still-out-movement
do sell to: C00001
see Salvato
do sell to: C00002
row 1: In prova da lui
keys Return
see Salvato
do sell to: C00003
row 1: Sua, qui in riparazione
