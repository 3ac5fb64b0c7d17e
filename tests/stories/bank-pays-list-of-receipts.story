# Bar Aurora's receipts wait in the portfolio, and the VAT of its invoices for their money. The bank pays all receipts of a day in one amount, and each invoice gets its own row.
steps close
    choose Archivi > Chiudi tutte le finestre
steps invoice of
    choose Vendite > Documenti di vendita
    keys Ctrl+N
    fill Cliente: C00001
    press Cliente
    fill Causale contabile: FVC
    press Righe
    fill-cell 1 Articolo: MAC
    fill-cell 1 Quantità: #
    keys F9 Return Return Escape
    see Confermato
    do close
steps entry on
    choose Contabilità > Prima nota
    keys Ctrl+N Ctrl+1
    fill Causale: INCC
    fill Data: #
    fill-cell 1 Conto dare: 14.01.001
    fill-cell 1 Conto avere: 11.02.001
steps give up
    keys Escape
    press Abbandona
    do close
today 10/10/2026
begin in counter
choose Manutenzione > Impostazioni dell'azienda
pick Gira gli effetti al portafoglio: Sì
press Salva
do close
do invoice of: 2
do invoice of: 4
choose Vendite > Effetti e file RiBa
pick Stampa: File RiBa
fill al: 31/12/2026
file ~/riba.txt
press Stampa
press Avvia
press Segna
quit

today 31/12/2026
start again COUNTER
# It may pay all as soon as it has them
do entry on: 20/10/2026
cell 1 Avere:
fill-cell 1 Dare: 1.390,80
keys Ctrl+S
see Salvato
do close
choose Contabilità > Prima nota
open 20/10/2026
cell 1 Partita: 261
cell 1 Avere: 463,60
cell 2 Avere: 927,20
close
press Elimina
press Elimina
do close

# An invoice that is named gets its next instalment, also where the bank's total stands on a row of its own
do entry on: 30/11/2026
cell 1 Dare: 695,40
fill-cell 1 Partita: 261
cell 1 Dare: 231,80
cell 1 Avere: 231,80
fill-cell 1 Conto dare: 14.01.001
fill-cell 1 Conto avere: #
fill-cell 1 Dare: 695,40
fill-cell 2 Conto dare: #
fill-cell 2 Conto avere: 11.02.001
fill-cell 2 Partita: 262
cell 2 Avere: 463,60
do give up

# So is the total that a reason with both accounts awaits; it follows the date
choose Contabilità > Causali contabili
open INCC
keys Ctrl+D
fill Codice: INEF
fill Dare 1: 14.01.001
fill Avere 1: 11.02.001
keys Ctrl+S
do close
choose Contabilità > Prima nota
keys Ctrl+N Ctrl+1
fill Data: 30/11/2026
fill Causale: INEF
cell 1 Avere: 695,40
fill Data: 29/11/2026
cell 1 Avere:
do give up

# It keeps its costs of the first ones. What was typed stays when the date is corrected.
do entry on: 30/11/2026
cell 1 Avere: 695,40
fill-cell 1 Dare: 690,40
fill-cell 1 Avere: 695,40
fill Data: 01/12/2026
cell 1 Dare: 690,40
cell 1 Avere: 695,40
fill Data: 30/11/2026
fill-cell 2 Conto dare: 31.03.004
cell 2 Dare: 5,00
keys Ctrl+S
see Salvato
do close
choose Contabilità > Prima nota
open 30/11/2026
field IVA esigibile: 125,40
cell 1 Dare: 226,80
cell 1 Avere: 231,80
cell 2 Dare: 463,60
cell 2 Avere: 463,60
do close

# It has paid the rest of the list before that was due, and one of these has come back since
choose Vendite > Effetti
open 31/12/2026
press Insoluto
press Segna insoluto
do close
do entry on: 15/12/2026
cell 1 Dare:
fill-cell 1 Dare: 695,40
keys Ctrl+S
see Salvato
do close
choose Contabilità > Prima nota
open 15/12/2026
field IVA esigibile: 125,40
cell 1 Partita: 261
cell 1 Avere: 231,80
cell 2 Partita: 262
cell 2 Avere: 463,60
picture bank-pays-list-of-receipts
