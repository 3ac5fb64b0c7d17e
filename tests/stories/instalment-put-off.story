# A customer may pay later. Whoever changes that in one place has changed it where else it stands.
today 31/03/2026
begin in counter
steps invoice
    choose Vendite > Documenti di vendita
    keys Ctrl+N
    fill Cliente: C00001
    fill-cell 1 Articolo: MAC
    fill-cell 1 Quantità: 2
    keys F9 Return Return Escape
    see Fattura #
    choose Archivi > Chiudi tutte le finestre
do invoice: 1

# the invoice says where
choose Vendite > Documenti di vendita
open Bar Aurora
press Modifica
press Scadenze
keys Tab Tab
type 3
see sul suo effetto
press Righe
keys Ctrl+*
fill Pagamento: RB90FM
keys Ctrl+S
see Cambiato solo nel documento: pagamento.
keys Return
see Salvato
choose Archivi > Chiudi tutte le finestre

# by the entry: two instalments become one, and so do the receipts
choose Contabilità > Prima nota
open Bar Aurora
press Modifica
fill Pagamento: RB90FM
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre
choose Vendite > Effetti
rows 1
open 30/06/2026
field Importo: 463,60
cell 1 Rata: 463,60

# on the receipt: the item and its entry say so too
press Modifica
fill Scadenza: 31/07/2026
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre
choose Contabilità > Partite
open Bar Aurora
cell 1 Scadenza: 31/07/2026
choose Archivi > Chiudi tutte le finestre
choose Contabilità > Prima nota
open Bar Aurora
press Modifica
press Altri dati
fill Tracciabilità: CIG 7
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre
choose Vendite > Effetti
row 1: 31/07/2026
choose Archivi > Chiudi tutte le finestre

# back to two
choose Contabilità > Prima nota
open Bar Aurora
press Modifica
fill Pagamento: RB3060
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre
choose Vendite > Effetti
rows 2
choose Archivi > Chiudi tutte le finestre

# another total leaves the days that were agreed
choose Vendite > Effetti
open 31/05/2026
press Modifica
fill Scadenza: 31/08/2026
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre
choose Contabilità > Prima nota
open Bar Aurora
press Modifica
fill-cell 1 Imponibile: 500
keys Ctrl+S
press Salva così
see Salvato
choose Archivi > Chiudi tutte le finestre
choose Vendite > Effetti
rows 2
open 31/08/2026
field Importo: 305,00
cell 1 Totale: 610,00
choose Archivi > Chiudi tutte le finestre

# once he has paid a part, nobody knows which receipt asks for the difference
choose Contabilità > Prima nota
keys Ctrl+N
fill Causale: INC
fill-cell 1 Conto dare: 14.01.001
fill-cell 1 Conto avere: C00001
fill-cell 1 Dare: 100
fill-cell 1 Avere: 100
keys Ctrl+S
see Salvato
choose Archivi > Chiudi tutte le finestre
choose Contabilità > Prima nota
open Bar Aurora
press Modifica
fill-cell 1 Imponibile: 600
keys Ctrl+S
press Salva così
see Questi effetti restano com'erano: 1, 3.
keys Return
see Salvato
# with the old total they are right again
press Modifica
fill-cell 1 Imponibile: 500
keys Ctrl+S
press Salva così
see Salvato
choose Archivi > Chiudi tutte le finestre

# what the bank has stays, and is named
choose Vendite > Effetti e file RiBa
pick Stampa: File RiBa
fill Nostra banca: BANCA
file ~/riba.txt
press Stampa
press Chiedili interi
press Avvia
press Segna
choose Archivi > Chiudi tutte le finestre
choose Contabilità > Prima nota
open Bar Aurora
press Modifica
fill Pagamento: RB90FM
keys Ctrl+S
see Questi effetti restano com'erano: 1, 3.
keys Return
see Salvato
