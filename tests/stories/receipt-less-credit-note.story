# A receipt stands for two invoices whose VAT waits for its money, and a credit note is taken off in it. The bank's amount gives each its row.
steps close
    choose Archivi > Chiudi tutte le finestre
steps sell
    choose Vendite > Documenti di vendita
    keys Ctrl+N
    fill Tipo: #
    fill Cliente: C00001
    press Cliente
steps under
    fill Causale contabile: #
    press Righe
    fill-cell 1 Articolo: MAC
steps pieces
    fill-cell 1 Quantità: #
    keys F9 Return Return Escape
    see Confermat
    do close
today 10/10/2026
begin in counter
choose Manutenzione > Impostazioni dell'azienda
pick Gira gli effetti al portafoglio: Sì
press Documenti
pick Riunisci gli effetti di pari scadenza: Sì
press Salva
do close
do sell: FT
do under: FVC
do pieces: 4
do sell: FT
do under: FVC
do pieces: 2
do sell: NC
do under: NCVC
do pieces: 1
choose Vendite > Effetti
open 695,40
press Modifica
fill-cell 3 Fattura: 1/NC
fill-cell 3 Data: 10/10/2026
fill-cell 3 Totale: -231,80
fill-cell 3 Rata: -231,80
keys Ctrl+S
see Salvato
do close
choose Vendite > Effetti e file RiBa
pick Stampa: File RiBa
fill al: 30/11/2026
file ~/riba.txt
press Stampa
press Avvia
press Segna
quit

today 30/11/2026
start again COUNTER
choose Contabilità > Prima nota
keys Ctrl+N Ctrl+1
fill Causale: INCC
fill Data: 30/11/2026
fill-cell 1 Conto dare: 14.01.001
fill-cell 1 Conto avere: 11.02.001
cell 1 Avere: 463,60
keys Ctrl+S
see Salvato
do close
choose Contabilità > Prima nota
open 30/11/2026
field IVA esigibile: 83,60
cell 1 Partita: 261/NC
cell 1 Dare: -231,80
cell 2 Dare: 231,80
cell 3 Dare: 463,60
