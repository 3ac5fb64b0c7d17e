# A job ordered at 4.000,00 is agreed at 1.500,00 after 1.000,00 of it were charged: 500,00 are left. Grinders that cost more are no part of it, and the month's invoices charge them without a question.
today 31/03/2026
steps close
    choose Archivi > Chiudi tutte le finestre
steps invoices
    do close
    choose Vendite > Fatturazione differita e stampa in serie
    fill Data delle fatture: 31/03/2026
    press Stampa
steps deliver
    do close
    choose Vendite > Documenti di vendita
    keys Ctrl+N
    fill Cliente: C00002
    fill Tipo: DT
    fill-cell 1 Articolo: MAC
    fill-cell 1 Quantità: #
    keys F9 Return Return Escape
    see Da fatturare
begin in counter
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: POSA
fill-cell 1 Quantità: 1
fill-cell 1 Prezzo: 4000
keys F9 Return Escape
see Confermato
press Evadi…
press Evadi
fill Tipo: FT
fill-cell 1 Prezzo: 1000
keys Ctrl+S
press È una parte
see Salvat
do close
choose Ordini > Ordini clienti
open Gabbiano
press Modifica
fill-cell 1 Prezzo: 1500
keys Ctrl+S
see Salvat
do deliver: 4
do invoices
not see Questa merce fa parte di un lavoro a corpo
press Avvia
press Crea le fatture
see Documenti di trasporto fatturati: 1.
press OK
do deliver: 2
do invoices
see Questa merce fa parte di un lavoro a corpo
