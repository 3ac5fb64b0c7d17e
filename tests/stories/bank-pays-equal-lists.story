# Bar Aurora pays the same each month, in two receipts. November's money is for what fell due then, though January
# awaits as much; who enters it twice is asked.
steps close
    choose Archivi > Chiudi tutte le finestre
steps invoice
    choose Vendite > Documenti di vendita
    keys Ctrl+N
    fill Cliente: C00001
    press Cliente
    fill Causale contabile: FVC
    press Righe
    fill-cell 1 Articolo: MAC
    fill-cell 1 Quantità: 2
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
today 10/10/2026
begin in counter
choose Manutenzione > Impostazioni dell'azienda
pick Gira gli effetti al portafoglio: Sì
press Salva
do close
do invoice
quit
today 10/11/2026
start again COUNTER
do invoice
choose Vendite > Effetti e file RiBa
pick Stampa: File RiBa
fill al: 31/01/2027
file ~/riba.txt
press Stampa
press Avvia
press Segna
quit

today 31/12/2026
start again COUNTER
do entry on: 30/11/2026
cell 1 Avere: 231,80
keys Ctrl+S
see Salvato
do close
choose Contabilità > Prima nota
open 30/11/2026
cell 1 Partita: 261
do close
do entry on: 30/11/2026
cell 1 Avere:
fill-cell 1 Dare: 231,80
keys Ctrl+S
see Il denaro di questi effetti non dice di quale fattura è
