# A family pays 140 sacks of pellets in September and fetches them until winter. The invoice says that they are still here: the stock is what lies in the yard, and no sack is paid twice or given away.
today 07/09/2026
steps show
    choose Archivi > Chiudi tutte le finestre
    choose #
steps sell
    do show: Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: #
    fill Cliente: C00002
steps pay
    do sell: FT
    fill Causale: RIT
    fill-cell 1 Articolo: TAZ
    fill-cell 1 Quantità: #
steps fetch
    do sell: DT
    fill-cell 1 Articolo: TAZ
    fill-cell 1 Quantità: #
    keys Ctrl+S
steps issue
    keys F9 Return Return Escape
    not see Da confermare
steps stock
    do show: Magazzino > Articoli
    open TAZ
    press Depositi
    cell 1 Quantità: #
steps day
    quit
    today #
    start again COUNTER
    choose Magazzino > Articoli
begin in counter
choose Magazzino > Articoli
do stock: 70
# One that was confirmed as an ordinary sale says so afterwards: its goods are back.
do sell: FT
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 40
do issue
do stock: 30
do show: Vendite > Documenti di vendita
open FT
press Modifica
fill Causale: RIT
keys Ctrl+S
see Salvat
do stock: 70
do day: 20/12/2026
do fetch: 15
row 1: Della fattura 1, da ritirare 40 TAZ
picture paid-and-left-here
keys Return
see Salvato
see Riga 1 · Tazzine · ancora da ritirare: 25
field Causale: VEN
press Cliente
field Da fatturare: No
do issue
do stock: 55

# The documents of the year are deleted, but not those that tell what she can still fetch.
steps purge
    do show: Vendite > Elenco dei documenti
    pick Documenti: Tutti
    pick Quali: Tutti
    pick Elimina i DdT confermati da non fatturare: Sì
    pick Elimina gli altri documenti confermati e i DdT fatturati: Sì
    press Stampa
    press Stampa ed elimina
    press Stampa ed elimina
    press Avvia
do purge
see Dicono quanta merce già pagata il cliente ha ancora da ritirare
keys Return
see Documenti eliminati: 0
keys Return
do show: Vendite > Documenti di vendita
row 1: FT 1 Hotel Gabbiano Da ritirare
rows 2

# She takes 30: five are sold, on a note of their own.
do fetch: 30
row 1: Della fattura 1, da ritirare 25 TAZ
keys Return
see Della fattura 1, da ritirare: 25 TAZ. Norvo ne fa un documento a parte, da confermare.
keys Return
see Salvato
cell 1 Quantità: 5
do stock: 25
do fetch: 1
see Salvato

# The note is corrected to more than is left: what is beyond is sold. Who ticks "Da fatturare" sells all of it.
do pay: 10
keys Ctrl+S
open Altra merce
see Salvato
do issue
do fetch: 4
row 1: Della fattura 2, da ritirare 10 TAZ
keys Return
see Salvato
press Modifica
fill-cell 1 Quantità: 12
keys Ctrl+S
see Oltre la fattura: 2 TAZ. Norvo ne fa un documento a parte, da confermare.
keys Return
see Salvato
cell 1 Quantità: 10
press Modifica
fill-cell 1 Quantità: 3
keys Ctrl+S
see ancora da ritirare: 7
do stock: 19

# The second invoice is a draft. It can't say any more that its goods have left: some were fetched. Deleted, it leaves its notes to be invoiced.
do pay: 6
keys Ctrl+S
open Altra merce
see Salvato
do fetch: 13
row 1: Delle fatture 2, in bozza, da ritirare 13 TAZ
keys Return
see Salvato
do stock: 6
do show: Vendite > Documenti di vendita
open 164,70
press Modifica
fill Causale: VEN
keys Ctrl+S
see Il cliente ha già ritirato merce di questa fattura
keys Return Escape
press Abbandona
close
press Elimina
see Un DdT ha portato merce di questa fattura insieme a quella di un'altra
keys Return
open 356,85
press Modifica
fill-cell 1 Quantità: 7
keys Ctrl+S
see Salvato
do show: Vendite > Documenti di vendita
open 164,70
close
press Elimina
press Elimina
do stock: 12

# What was paid is sold with its invoice, and not again with its notes.
do show: Magazzino > Articoli
choose Vendite > Stampe > Statistiche di vendita
pick Raggruppa per: Articolo
press Stampa
press Avvia
printed TAZ | Tazzine | 12,00 | 50,00

# Whoever sells so by an ordinary invoice hears of the other way when a part is fetched later.
do sell: FT
fill-cell 1 Articolo: ZUC
fill-cell 1 Quantità: 6
do issue
do day: 28/12/2026
do sell: DT
fill-cell 1 Articolo: ZUC
fill-cell 1 Quantità: 2
keys Ctrl+S
open Della fattura 3
see Della fattura 3 resta da ritirare: 4 ZUC. Per le prossime, se il cliente ritira un po' alla volta, scrivi RIT
picture told
keys Return
see Salvato
keys F9 Return Return Escape

# Its note stays as long as the invoice does: he would fetch those once more.
do show: Vendite > Elenco dei documenti
pick Documenti: Tutti
pick Quali: Da non fatturare
pick Elimina i DdT confermati da non fatturare: Sì
press Stampa
press Stampa ed elimina
press Avvia
see i DdT finché c'è la loro fattura
