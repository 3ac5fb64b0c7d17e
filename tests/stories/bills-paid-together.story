# The bank pays all bank receipts of a day in one amount, and no row of that names their invoices: money of an equal amount that the
# customer sends later is for what he owes.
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
press Salva
do close
do invoice on: 10/10/2026
fill-cell 1 Quantità: 2
do confirm
do send until: 30/11/2026
quit

today 01/12/2026
start again COUNTER
do entry under: INC
fill Data: 30/11/2026
fill-cell 1 Conto dare: 14.01.001
fill-cell 1 Conto avere: 11.02.001
fill-cell 1 Dare: 231,80
fill-cell 1 Avere: 231,80
keys Ctrl+S
see Salvato
do close
do invoice on: 01/12/2026
fill Pagamento: BB30
fill-cell 1 Quantità: 4
do confirm
do entry under: INC
fill Data: 01/12/2026
fill-cell 1 Conto avere: C00001
fill-cell 1 Dare: 231,80
fill-cell 1 Avere: 231,80
keys Ctrl+S
see Salvato
do close
choose Contabilità > Partite
row 2: C00001 Bar Aurora 2 695,40 927,20
