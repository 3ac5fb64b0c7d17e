# An article's VAT, a customer's country and his terms are put right after the delivery: who makes the month's invoices is asked once for each, and the delivery notes follow.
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
keys Ctrl+N
fill Codice: C
fill Ragione sociale: Gelateria del Titano
fill Località: San Marino
press Condizioni
fill Pagamento: BB30
keys Ctrl+S
do deliver to: Gelateria del Titano
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 10
do confirm
do deliver to: C00002
fill-cell 1 Articolo: TAZ
fill-cell 1 Quantità: 10
fill-cell 2 Articolo: TAZ
fill-cell 2 Quantità: 1
fill-cell 2 IVA: 10
do confirm
do shut
choose Magazzino > Articoli
open TAZ
press Modifica
fill IVA: 4
keys Ctrl+S

# Nothing is written before the invoices are. What was typed stays.
do invoice
see L'IVA proposta è cambiata
see Tazzine, da 22 a 4
not see Gabbiano
picture put-right-after-delivery
keys Return
press Avvia
printed IVA 4%
printed IVA 10%
not printed IVA 22%
see Vuoi creare le fatture
keys Escape
do shut
choose Vendite > Documenti di vendita
open Gabbiano
cell 1 IVA: 22

# What was agreed for that sale stays, where somebody says so.
do invoice
see Tazzine, da 22 a 4
press Lascia così
press Avvia
printed IVA 22%
not printed IVA 4%
keys Escape

# The shop is abroad, and pays at once.
do correct the customer: Titano
pick Nazione: San Marino
fill Partita IVA: SM12345
press Condizioni
fill Pagamento: BB
keys Ctrl+S
see Salvat
do invoice
see Tazzine, da 22 a 4
keys Return
see Il pagamento di questi clienti è cambiato
keys Return
see clienti esteri
press Annulla
do correct the customer: Titano
press Condizioni
fill Aliquota IVA: N3.3
keys Ctrl+S
do invoice
see Gelateria del Titano: Tazzine, da 22 a N3.3
see Hotel Gabbiano: Tazzine, da 22 a 4
keys Return
see Il pagamento di questi clienti è cambiato
see Gelateria del Titano, da
keys Return
press Avvia
press Crea le fatture
see Fatture create: 2
keys Return Escape
do shut
choose Vendite > Documenti di vendita
open DT 1
field Pagamento: BB
cell 1 IVA: N3.3
field Totale: 225,00
do shut
choose Vendite > Documenti di vendita
open DT 2
cell 1 IVA: 4
cell 2 IVA: 10
field Totale: 258,75

# An order's payment was agreed there.
do shut
choose Ordini > Ordini clienti
keys Ctrl+N
fill Cliente: C00002
fill Pagamento: BB30
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 1
keys F9 Return Escape
keys F6
press Evadi
fill Tipo: DT
do confirm
do correct the customer: Gabbiano
press Condizioni
fill Pagamento: RB3060
fill Aliquota IVA: N3.5
keys Ctrl+S
do invoice
see Hotel Gabbiano: Macinacaffè, da 22 a N3.5
keys Return
press Avvia
printed Bonifico 30 giorni data fattura
press Crea le fatture
see Fatture create: 1
keys Return
quit
