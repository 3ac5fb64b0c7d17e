# A carpenter has ten of ours on trial and works on three others. A count of both is as the books have it, the print says what lies where, and so it stays once the year's movements are consolidated.
today 20/03/2026
steps show
    choose Archivi > Chiudi tutte le finestre
    choose #
steps lend for
    do show: Magazzino > Movimenti di magazzino
    keys Ctrl+N
    keys Ctrl+3
    fill Causale: #
    fill Cliente/fornitore: C00002
    fill-cell 1 Articolo: TAZ
steps return of
    do show: Magazzino > Movimenti di magazzino
    keys Ctrl+N Ctrl+1
    fill Causale: RESC
    fill Cliente/fornitore: C00002
    fill-cell 1 Articolo: TAZ
    fill-cell 1 Quantità: #
    keys Ctrl+S
steps leave
    keys Escape Escape
    press Abbandona
steps take in
    do show: Manutenzione > Importa…
    pick Archivio: Movimenti di magazzino
    file ~/#.csv
    press Importa
    press Continua
    press Avvia
steps print
    do show: Magazzino > Situazione di magazzini e depositi
    pick Situazione: Per deposito
    fill Presso: C00002
    press Stampa
    press Avvia
    printed 04 Merce in lavorazione | 3,00
    printed 05 Merce presso terzi | 10,00
begin in counter
choose Magazzino > Articoli
do lend for: VIS
fill-cell 1 Quantità: 10
keys Ctrl+S
see Salvato
do lend for: LAV
fill-cell 1 Quantità: 3
keys Ctrl+S
see Salvato
do print

# Either come back from where they are.
do return of: 10
see TAZ, nel deposito 05
do leave
do return of: 3
see TAZ, nel deposito 04
do leave

make file both.csv: Cliente|Deposito|Articolo|Quantità;C00002|05|TAZ|10;C00002|04|TAZ|3
do take in: both
see Errori: 0
see Già uguali al file: 2.
keys Return
make file all.csv: Cliente|Articolo|Quantità;C00002|TAZ|13
do take in: all
see Errori: 0
see Già uguali al file: 1.
keys Return
make file swapped.csv: Cliente|Deposito|Articolo|Quantità;C00002|05|TAZ|9;C00002|04|TAZ|4
do take in: swapped
see Schede importate: 0, Errori: 2
keys Return

# Whose the last four are isn't said: the others' would be written off
make file unsaid.csv: Cliente|Deposito|Articolo|Quantità;C00002|05|TAZ|10;C00002|04|TAZ|3;|05|TAZ|4
do take in: unsaid
see Schede importate: 0, Errori: 3
see Alcune righe di questo articolo hanno il cliente
keys Return
make file anywhere.csv: Cliente|Deposito|Articolo|Quantità;C00002||TAZ|13;|04|TAZ|1
do take in: anywhere
see Schede importate: 0, Errori: 2
keys Return
quit

today 15/01/2027
start again COUNTER
choose Manutenzione > Apri un nuovo esercizio…
press Procedi
press Avvia
keys Return
choose Archivi > Cambia esercizio
choose Magazzino > Schede degli articoli
pick Tipo di stampa: Definitiva
press Stampa
keys Shift+Ctrl+Return
press OK
press Rendi definitiva
do show: Magazzino > Consolidamento delle giacenze
press Consolida
press Avvia
see Movimenti consolidati
keys Return
do show: Archivi > Cambia esercizio
choose Magazzino > Articoli
do print
