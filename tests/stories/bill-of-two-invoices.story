# Bar Aurora's bank receipts go to the portfolio, and one stands for two invoices. The bank's statement has one amount for each.
steps close
    choose Archivi > Chiudi tutte le finestre
steps invoice on
    choose Vendite > Documenti di vendita
    keys Ctrl+N
    fill Data: #
    fill Cliente: C00001
    fill-cell 1 Articolo: MAC
steps confirm
    keys F9 Return Return Escape
    do close
steps send until
    choose Vendite > Effetti e file RiBa
    pick Stampa: File RiBa
    fill al: #
    file ~/riba.txt
    press Stampa
    press Avvia
    press Segna
    do close
steps entry under
    choose Contabilità > Prima nota
    keys Ctrl+N Ctrl+1
    fill Causale: #

today 10/11/2026
begin in counter
choose Manutenzione > Impostazioni dell'azienda
pick Gira gli effetti al portafoglio: Sì
press Documenti
pick Riunisci gli effetti di pari scadenza: Sì
press Salva
do close
do invoice on: 10/10/2026
fill-cell 1 Quantità: 2
do confirm
do invoice on: 10/11/2026
fill-cell 1 Quantità: 4
do confirm
do send until: 30/11/2026
quit

# The first is paid. Under the customer's name its money would pay the next one, which then stays behind
today 01/12/2026
start again COUNTER
do entry under: INC
fill-cell 1 Conto avere: C00001
fill-cell 1 Partita: 261
fill-cell 1 Dare: 231,80
fill-cell 1 Avere: 231,80
keys Ctrl+S
see Salvato
do close
do send until: 31/12/2026
quit

# The second comes back, with 12 of the bank's own
today 07/01/2027
start again COUNTER
choose Vendite > Effetti
open 695,40
press Insoluto
press Segna insoluto
do close
do entry under: INSO
fill Data: 31/12/2026
fill-cell 1 Conto dare: C00001
fill-cell 1 Dare: 707,40
fill-cell 1 Avere: 707,40
keys Ctrl+S
see Salvato
do close
choose Contabilità > Scadenzari e partite
pick Prospetto: Solleciti
press Stampa
press Avvia
printed Totale | 707,40
