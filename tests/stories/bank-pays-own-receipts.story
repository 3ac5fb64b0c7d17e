# Two banks have a receipt of the same amount for the same day. The money is for the one that its own bank has.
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
steps december money on
    choose Contabilità > Prima nota
    keys Ctrl+N Ctrl+1
    fill Causale: INCC
    fill Data: 31/12/2026
    fill-cell 1 Conto dare: #
    fill-cell 1 Conto avere: 11.02.001
    cell 1 Avere: 231,80
    keys Ctrl+S
steps send receipts to
    choose Vendite > Effetti e file RiBa
    pick Stampa: File RiBa
    fill Nostra banca: #
    fill al: 31/12/2026
    file ~/#.txt
    press Stampa
    press Avvia
    press Segna
    do close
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
choose Archivi > Banche dell'azienda
open BANCA
press Modifica
press Affidamenti
fill Conto della banca: 14.01.001
keys Ctrl+S
keys Ctrl+D
press Banca
fill Codice: BAN2
press Affidamenti
fill Conto della banca: 14.01.002
keys Ctrl+S
do close
choose Vendite > Effetti
keys Down Down Return
press Modifica
fill Nostra banca: BAN2
keys Ctrl+S
see Salvato
do close
do send receipts to: BANCA
do send receipts to: BAN2
quit

today 31/12/2026
start again COUNTER
do december money on: 14.01.001
see Salvato
do close
do december money on: 14.01.002
see Salvato
do close
choose Contabilità > Prima nota
keys End Return
cell 1 Conto dare: 14.01.002
cell 1 Partita: 262
press Precedente
cell 1 Conto dare: 14.01.001
cell 1 Partita: 261
