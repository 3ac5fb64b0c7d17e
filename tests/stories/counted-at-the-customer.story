# Two customers have our cups on deposit, 10 and 4. The first one sends a list of what he still has: it was taken for what both have, and
# the other one's were written off. What is missing he has sold, and it waits for its invoice.
today 20/03/2026
steps shut
    choose Archivi > Chiudi tutte le finestre
steps lend
    choose Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: DT
    fill Cliente: #
    fill Causale: VIS
    fill-cell 1 Articolo: TAZ
steps lent
    keys F9 Return Return Escape
    see Confermato
    do shut
steps take in
    choose Manutenzione > Importa…
    pick Archivio: Movimenti di magazzino
    file ~/#.csv
    press Importa
    press Continua
    press Avvia
steps correct the stock
    choose Magazzino > Inventario fisico
    pick Stampa: Differenze
    pick Registra le rettifiche: Sì
    press Stampa
    press Avvia
steps print what lies
    choose Magazzino > Situazione di magazzini e depositi
    pick Situazione: Per deposito
    fill Presso: #
    press Stampa
    press Avvia
begin in counter
do lend: C00002
fill-cell 1 Quantità: 10
do lent
do lend: C00001
fill-cell 1 Quantità: 4
do lent

# Our own shelf is counted in the same list, and both customers': one of them has sold two
make file conta.csv: Cliente|Articolo|Quantità;|TAZ|55;C00002|TAZ|8;C00001|TAZ|4
do take in: conta
picture counted-at-the-customer
see Schede importate: 1, Errori: 1, Warning: 0
see Già uguali al file: 1.
see Ciò che ha venduto va fatturato
keys Return
written *conta.err: In Norvo: 10,00, contati: 8,00
do shut
do correct the stock
press Registra
see Articoli rettificati: 1.
keys Return
do shut
do print what lies:
printed 01 Sede | 55,00
printed 05 Merce presso terzi | 14,00
do shut

# They are invoiced on the same day, and leave his deposit once
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Tipo: FT
fill Cliente: C00002
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 2
keys Ctrl+S
row 1: In prova da lui
keys Return
see Salvato
do shut
do print what lies: C00002
printed 05 Merce presso terzi | 8,00
do shut
make file Aurora.csv: Cliente|Articolo|Quantità;C00002|TAZ|5;C00002|TAZ|3
do take in: Aurora
see Errori: 0, Warning: 0
see Già uguali al file: 1.
keys Return
do shut

# Of four there it isn't said whose they are: the others' would be written off
make file conta.csv: Cliente|Deposito|Articolo|Quantità;C00002|05|TAZ|8;|05|TAZ|4
do take in: conta
see Schede importate: 0, Errori: 2
see Alcune righe di questo articolo hanno il cliente
