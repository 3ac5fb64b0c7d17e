# A receipt came back, and its customer pays it by transfer when the next one of the same amount is due, too. That money isn't for the next, which the bank may have collected: the reminder asks first.
today 10/03/2026
begin in counter
choose Vendite > Documenti di vendita
keys Ctrl+N
fill Cliente: C00001
fill Pagamento: RB3060
fill-cell 1 Articolo: MAC
fill-cell 1 Quantità: 4
keys F9 Return Return Escape
see Confermato
choose Archivi > Chiudi tutte le finestre
choose Vendite > Effetti e file RiBa
pick Stampa: File RiBa
fill al: 31/05/2026
file ~/riba.txt
press Stampa
press Avvia
press Segna
quit

today 03/06/2026
start again COUNTER
choose Vendite > Effetti
open 30/04/2026
press Insoluto
press Segna insoluto
keys Return
choose Archivi > Chiudi tutte le finestre
choose Contabilità > Prima nota
keys Ctrl+N Ctrl+1
fill Causale: INC
fill-cell 1 Conto dare: 14.01.001
fill-cell 1 Conto avere: C00001
fill-cell 1 Partita: 261
fill-cell 1 Dare: 463,60
fill-cell 1 Avere: 463,60
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre
choose Contabilità > Scadenzari e partite
pick Prospetto: Solleciti
press Stampa
press Avvia
see 31/05/26, Bar Aurora: 463,60
keys Return
see Nessun dato
