# What comes back in the month comes off the invoice of its sale, also where VAT and payment were put right in between.
today 12/03/2026
steps shut
    choose Archivi > Chiudi tutte le finestre
steps deliver to
    do shut
    choose Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: DT
    fill Cliente: #
steps confirm
    keys F9 Return Return Escape
    see Da fatturare
steps correct the customer
    do shut
    choose Archivi > Clienti e fornitori
    open #
    press Modifica
steps invoice
    do shut
    choose Vendite > Fatturazione differita e stampa in serie
    fill Data delle fatture: 12/03/2026
    press Stampa
begin in counter
choose Archivi > Clienti e fornitori
do correct the customer: Gabbiano
press Condizioni
fill Raggruppa DdT: Sì
keys Ctrl+S
do shut
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00002
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 3
keys F9 Return Escape
keys F6
press Evadi
fill Tipo: DT
do confirm
do deliver to: C00002
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 10
do confirm
do deliver to: C00002
fill Causale: RESC
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
fill-cell 2 Articolo: TAZ
fill-cell 2 Quantità: 2
press Cliente
fill Da fatturare: Sì
do confirm
do shut
choose Magazzino > Articoli
open TAZ
press Modifica
fill IVA: 4
keys Ctrl+S
do correct the customer: Gabbiano
press Condizioni
fill Pagamento: BB30
keys Ctrl+S
do invoice
see Tazzine, da 22 a 4
keys Return
see Il pagamento di questi clienti è cambiato
press Usa quello di oggi
press Avvia
printed TAZ | Tazzine | CF | -2 | 22,50 | -45,00 | 4
not printed TAZ | Tazzine | CF | -2 | 22,50 | -45,00 | 22
printed Bonifico a vista fattura
press Crea le fatture
see Fatture create: 2
keys Return
quit
