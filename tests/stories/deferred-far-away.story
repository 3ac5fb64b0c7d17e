# Whoever invoices a month's delivery notes far from the server doesn't wait for each order that they deliver.
today 31/03/2026
steps order and deliver
    choose Ordini > Ordini clienti
    keys Ctrl+N
    fill Cliente: C00002
    fill-cell 1 Articolo: TAZ
    fill-cell 1 Quantità: 2
    press Conferma
    keys Return Return Escape
    choose Archivi > Chiudi tutte le finestre
    choose Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: DT
    fill Cliente: C00002
    fill Da ordine n.: #
    keys F9 Return Return Escape
    see Da fatturare
    choose Archivi > Chiudi tutte le finestre
begin in counter
do order and deliver: 1
do order and deliver: 2
do order and deliver: 3
do order and deliver: 4
do order and deliver: 5
do order and deliver: 6
do order and deliver: 7
open the network
at anna
start --client
press È la stessa
choose Vendite > Fatturazione differita e stampa in serie
fill Data delle fatture: 31/03/2026
round trips 32: press Stampa
press Avvia
press Crea le fatture
see Documenti di trasporto fatturati: 7.
