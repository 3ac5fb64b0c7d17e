# Two orders were delivered. The one whose number is typed is invoiced: it was the other customer's, by a number that nobody sees
today 31/03/2026
begin in counter
steps order for
    choose Ordini > Ordini clienti
    keys Ctrl+N
    fill Cliente: #
    fill-cell 1 Articolo: MAC
    fill-cell 1 Quantità: 2
    keys F9 Return Escape
    see Confermato
    choose Archivi > Chiudi tutte le finestre
steps deliver order
    choose Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: DT
    fill Da ordine n.: #
    keys F9 Return Return Escape
    see Da fatturare
    choose Archivi > Chiudi tutte le finestre
do order for: C00002
do order for: C00001
do deliver order: 2
do deliver order: 1

choose Vendite > Fatturazione differita e stampa in serie
fill Ordine da: 2
type 2
press Stampa
press Avvia
printed pages 1
printed Bar Aurora
