# An order goes beyond its customer's credit limit, but what is in stock today doesn't: its note waits for nobody. Another one was within the limit until he bought more.
today 31/03/2026
steps show
    choose Archivi > Chiudi tutte le finestre
    choose #
steps limit
    do show: Archivi > Clienti e fornitori
    open Gabbiano
    press Modifica
    press Contabilità
    fill Fido concesso: #
    keys Ctrl+S
    see Salvat
steps order
    do show: Ordini > Ordini clienti
    keys Ctrl+N
    fill Cliente: C00002
    fill-cell 1 Articolo: #
steps confirm
    keys F9 Return Escape
    see Confermato
steps evade
    do show: Ordini > Evasione degli ordini
    pick Genera documenti o movimenti: Sì
    pick Nei limiti della giacenza: Sì
    press Evadi
    press Avvia
    see Documenti creati: 1
    keys Return
    do show: Vendite > Documenti di vendita
begin in counter
choose Magazzino > Articoli
do limit: 1500
do order: MAC
fill-cell 1 Quantità: 10
do confirm
do evade
row 1: Da confermare
not see Fuori fido
keys End Return
keys F9 Return Return Escape
see Da fatturare

do limit: 1600
do order: TAZ
fill-cell 1 Quantità: 5
do confirm
do show: Vendite > Documenti di vendita
keys Ctrl+N
fill Cliente: C00002
fill Tipo: FT
fill-cell 1 Articolo: ZUC
fill-cell 1 Quantità: 5
keys F9 Return Return Escape
see Confermato
do evade
row 3: Fuori fido
