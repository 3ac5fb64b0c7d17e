# Two orders with deposits leave by two notes, and one order is deleted before the month's invoice: both deposits come off, and each once.
today 12/03/2026
begin in counter
choose Archivi > Clienti e fornitori
steps all
    choose Archivi > Chiudi tutte le finestre
steps order
    do all
    choose Ordini > Ordini clienti
    keys Ctrl+N
    fill Cliente: C00002
steps paid
    press Spese e acconti
    fill Caparra: #
    keys F9 Return Escape
steps note of order
    do all
    choose Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: DT
    fill Cliente: C00002
    fill Da ordine n.: #
    keys Return
steps confirm
    press Spese e acconti
    field Caparra: #
    keys F9 Return Return Escape
steps invoice
    do all
    choose Ordini > Ordini clienti
    open 286
    close
    press Elimina
    press Elimina
    do all
    choose Vendite > Fatturazione differita e stampa in serie
    fill Data delle fatture: 12/03/2026
    press Stampa
    press Avvia
    press Crea le fatture
    keys Return
    printed Caparra versata | -140,00
open Gabbiano
press Modifica
press Condizioni
pick Raggruppa DdT: Sì
press Salva

do order
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 5
do paid: 100
do order
fill-cell 1 Articolo: ZUC
fill-cell 1 Quantità: 10
do paid: 40
do note of order: 2
fill Da ordine n.: 1
keys Return
fill-cell 2 Quantità: 2
do confirm: 140,00
do note of order: 1
fill-cell 1 Quantità: 2
do confirm:
do invoice

# The other way round
do order
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 5
do paid: 100
do order
fill-cell 1 Articolo: ZUC
fill-cell 1 Quantità: 10
do paid: 40
do note of order: 3
fill-cell 1 Quantità: 2
do confirm: 100,00
do note of order: 4
fill Da ordine n.: 3
keys Return
fill-cell 2 Quantità: 2
do confirm: 40,00
do invoice
